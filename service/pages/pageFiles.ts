import { readFileSync } from 'node:fs'
import path from 'node:path'
import { build } from 'esbuild'
import { Router } from 'express'

const content = path.join(import.meta.dirname, 'content')

/** Which program draws a page, by the beginning of its address. */
const PROGRAMS = {
  join: ['/join/:code'],
  games: ['/games', '/games/:code', '/arena/:slug'],
  world: ['/world', '/world/:id'],
  shop: ['/shop', '/shop/:part'],
} as const

const made = new Map<string, Promise<string>>()

/** Made when somebody first opens a page of its kind. */
function programText(name: string): Promise<string> {
  const known = made.get(name)
  if (known) return known
  const text = build({
    entryPoints: [path.join(content, `${name}.ts`)],
    bundle: true,
    write: false,
    format: 'iife',
  }).then(({ outputFiles }) => outputFiles[0]!.text)
  made.set(name, text)
  return text
}

const shell = (program: string) =>
  `<!doctype html><html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><link rel="stylesheet" href="/pages/page.css"></head><body><div id="root"></div><script src="/pages/${program}.js"></script></body></html>`

/** The service's web pages: those that the app shows inside itself, and the one behind a group's link. */
export function pageFiles(): Router {
  const router = Router()
  for (const [program, addresses] of Object.entries(PROGRAMS)) {
    router.get([...addresses], (_request, response) => void response.type('html').send(shell(program)))
    router.get(`/pages/${program}.js`, async (_request, response) => {
      response.type('js').send(await programText(program))
    })
  }
  router.get('/pages/page.css', (_request, response) => {
    response.type('css').send(readFileSync(path.join(content, 'page.css'), 'utf8'))
  })
  return router
}
