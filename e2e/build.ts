import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import path from 'node:path'
import { chromium, type Browser } from 'playwright-core'
import { BUILT_FOR } from './harness'

const root = path.resolve(import.meta.dirname, '..')
export const buildFolder = path.join(root, 'dist', 'e2e')

function findBrowser(): string {
  const names = [
    process.env.CHROMIUM,
    // The same browser without its window takes half the time.
    'chromium-headless-shell',
    'chromium',
    'chromium-browser',
    'google-chrome',
    'google-chrome-stable',
  ]
  for (const name of names) {
    if (!name) continue
    if (path.isAbsolute(name) && existsSync(name)) return name
    const found = spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim()
    if (found) return found
  }
  console.error(
    'The browser tests need Chromium. Install it (Debian: apt-get install chromium-headless-shell) or set CHROMIUM to its path.',
  )
  process.exit(1)
}

/** Builds the app for the browser, its developer screens included. */
export function buildApp({ reuse }: { reuse: boolean }): void {
  if (reuse && existsSync(path.join(buildFolder, 'index.html'))) return
  // A build takes its time, and has no use without one.
  findBrowser()
  console.log('building the app for the browser …')
  execFileSync('npx', ['expo', 'export', '-p', 'web', '--output-dir', buildFolder], {
    cwd: root,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: {
      ...process.env,
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
      EXPO_PUBLIC_DEV_SCREENS: '1',
      TAVIK_SERVER_URL: BUILT_FOR,
    },
  })
}

export const launchBrowser = (): Promise<Browser> =>
  chromium.launch({
    executablePath: findBrowser(),
    args: [
      '--disable-quic',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--autoplay-policy=no-user-gesture-required',
      // A call's connection would wait for names that nobody here resolves.
      '--disable-features=WebRtcHideLocalIpsWithMdns',
      // A page lives for seconds: helpers that tidy and speed up its program would cost more than they bring.
      '--js-flags=--single-threaded',
    ],
  })
