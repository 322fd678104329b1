import type { User } from '@/core/protocol'
import { WEB_URL } from '@/core/service/serviceAddress'
import type { Lang } from '@/i18n/langState'
import { colors } from '@/ui/theme'
import type { BootState } from './page/bootProgram'
import { BOOT_PROGRAM } from './page/programTexts'
import { scriptValue } from './scriptText'
import { normalizeGamesPath } from './webPageRules'

export interface BootOptions {
  token: string
  user: User
  path?: string | null
  lang?: Lang
  server?: string
  /** Which path a page of this kind opens; without an answer the web app's first page. */
  normalize?: (path: unknown) => string | null
}

/** 1 January 2100 */
const FAR_MS = 4_102_444_800_000
const SESSION_KEYS = ['token', 'user', 'tavik-accounts', 'tavik-return-to']

const pageWith = (script: string): string =>
  `<!doctype html><html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><style>html,body{margin:0;height:100%;background:${colors.bgPrimary}}</style></head><body><script>${script}</script></body></html>`

/** The page that hands the session over to the web app and then makes way for the wanted one. */
export function bootHtml({ token, user, path, lang, server = WEB_URL, normalize }: BootOptions): string {
  const target = normalize ? (normalize(path) ?? '/') : (normalizeGamesPath(path) ?? '/games')
  const state: BootState = {
    token,
    user,
    target: server.replace(/\/+$/, '') + target,
    lang: lang === 'en' ? 'en' : 'fa',
    far: FAR_MS,
  }
  return pageWith(`${BOOT_PROGRAM} program.boot(${scriptValue(state)})`)
}

/** Takes the session out of the web app's storage again. */
export const FORGET_SESSION_JS = `(() => { try { for (const key of ${scriptValue(SESSION_KEYS)}) localStorage.removeItem(key) } catch {} })(); true`

/** Does the same from a page of its own, when the one that held the session is gone. */
export const forgetHtml = (): string =>
  pageWith(`${FORGET_SESSION_JS}; window.ReactNativeWebView.postMessage('forgotten')`)
