import { rm } from 'node:fs/promises'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { build } from 'esbuild'
import { measureBrowser } from './browser'

// Bundles the app's own stores as the web build does, with a socket that the bench holds in its hands.
const root = path.resolve(import.meta.dirname, '..')
const outfile = path.join(root, 'node_modules/.cache/tavik-bench.mjs')

/** Ends the process when it is done. */
async function measureStores(): Promise<void> {
  await build({
    entryPoints: [path.join(import.meta.dirname, 'stores.ts')],
    outfile,
    bundle: true,
    platform: 'node',
    format: 'esm',
    logLevel: 'warning',
    loader: { '.mp3': 'empty', '.png': 'empty', '.ttf': 'empty' },
    alias: {
      'react-native': 'react-native-web',
      'socket.io-client': path.join(import.meta.dirname, 'socket.ts'),
    },
    resolveExtensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'],
    mainFields: ['module', 'main'],
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"', 'process.env.EXPO_OS': '"web"' },
    banner: {
      js: "import { createRequire } from 'node:module'; const require = createRequire(import.meta.url)",
    },
  })
  try {
    await import(pathToFileURL(outfile).href)
  } finally {
    await rm(outfile, { force: true })
  }
}

void measureBrowser().then(measureStores)
