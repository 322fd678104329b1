import { readFile } from 'node:fs/promises'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import path from 'node:path'
import type { Browser, BrowserContext, Page } from 'playwright-core'
import type { RunningService } from '../service/startService'

/** The address that the tested build was made for; each test file's own service takes its place. */
export const BUILT_FOR = 'http://127.0.0.1:4699'

export interface OpenOptions {
  lang?: 'fa' | 'en'
  width?: number
  height?: number
  path?: string
  touch?: boolean
  reducedMotion?: boolean
  /** Sees the logo greet; for all others the app below can be touched at once. */
  hasSplash?: boolean
  /** Has not been asked yet whether the app may look into the phone book. */
  isNewcomer?: boolean
}

export interface TestContext {
  browser: Browser
  /** Where the app is served. */
  baseUrl: string
  serviceUrl: string
  service: RunningService
  /** A phone of its own: a fresh browser context with the app open in it. */
  open(options?: OpenOptions): Promise<Page>
}

export interface BrowserTest {
  name: string
  /** Begins first, for at the end everybody would wait for it, and may take twice the time. */
  isLong?: boolean
  run(context: TestContext): Promise<void>
}

/** The same test in each language. */
export const inBoth = (
  name: string,
  run: (context: TestContext, lang: 'fa' | 'en') => Promise<void>,
): BrowserTest[] =>
  (['fa', 'en'] as const).map((lang) => ({ name: `${name} (${lang})`, run: (context) => run(context, lang) }))

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.css': 'text/css',
  '.png': 'image/png',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.wav': 'audio/wav',
  '.ogg': 'audio/ogg',
}

/** Read and cut once: each page of each test asks for these megabytes. */
const programs = new Map<string, Promise<string[]>>()

function programFor(file: string, serviceUrl: string): Promise<string> {
  const known = programs.get(file) ?? readFile(file, 'utf8').then((text) => text.split(BUILT_FOR))
  programs.set(file, known)
  return known.then((pieces) => pieces.join(serviceUrl))
}

/** Serves the web build; every unknown path is the app's own page. */
export async function serveApp(folder: string, serviceUrl: string): Promise<{ url: string; close(): void }> {
  const server: Server = createServer(async (request, response) => {
    const name = decodeURIComponent(new URL(request.url ?? '/', 'http://x').pathname)
    const file = path.join(folder, path.normalize(name))
    const wanted = path.extname(name) ? file : path.join(folder, 'index.html')
    try {
      const type = TYPES[path.extname(wanted)] ?? 'application/octet-stream'
      const isProgram = type.startsWith('text/javascript')
      const body = await (isProgram ? programFor(wanted, serviceUrl) : readFile(wanted))
      response.setHeader('Content-Type', type)
      response.end(body)
    } catch {
      response.statusCode = 404
      response.end()
    }
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  return { url: `http://127.0.0.1:${port}`, close: () => server.close() }
}

/** The introduction to contacts would cover the screen of every account that signs in. */
function answerIntroduction(): void {
  const read = Storage.prototype.getItem
  Storage.prototype.getItem = function (name) {
    return read.call(this, name) ?? (/^tavik-contacts-\d+\.json$/.test(name) ? '{"intro":"later"}' : null)
  }
}

function hideSplash(): void {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync('[data-testid=boot-splash], #splash { display: none !important }')
  document.adoptedStyleSheets.push(sheet)
}

/** Opens pages and remembers what broke in them: an uncaught error fails the test. */
export class Phones {
  readonly errors: string[] = []
  private readonly contexts: BrowserContext[] = []

  constructor(
    private readonly browser: Browser,
    private readonly baseUrl: string,
  ) {}

  async open(options: OpenOptions = {}): Promise<Page> {
    const context = await this.browser.newContext({
      viewport: { width: options.width ?? 390, height: options.height ?? 844 },
      locale: options.lang === 'en' ? 'en-GB' : 'fa-IR',
      // In Tehran's time zone the app speaks Persian, whatever the browser does.
      timezoneId: options.lang === 'en' ? 'Europe/London' : 'Asia/Tehran',
      hasTouch: options.touch ?? false,
      isMobile: options.touch ?? false,
      reducedMotion: options.reducedMotion ? 'reduce' : 'no-preference',
      permissions: ['clipboard-read', 'clipboard-write', 'microphone', 'camera'],
    })
    this.contexts.push(context)
    context.on('weberror', (event) => this.errors.push(String(event.error().stack ?? event.error())))
    if (!options.isNewcomer) await context.addInitScript(answerIntroduction)
    if (!options.hasSplash) await context.addInitScript(hideSplash)
    const page = await context.newPage()
    page.setDefaultTimeout(30_000)
    await page.goto(this.baseUrl + (options.path ?? '/'))
    return page
  }

  async close(): Promise<void> {
    await Promise.all(this.contexts.splice(0).map((context) => context.close()))
  }

  async screenshot(folder: string, name: string): Promise<void> {
    const pages = this.contexts.flatMap((context) => context.pages())
    await Promise.all(
      pages.map((page, i) =>
        page.screenshot({ path: path.join(folder, `${name}-${i + 1}.png`) }).catch(() => {}),
      ),
    )
  }
}
