import { WEB_URL } from '@/core/service/serviceAddress'

export interface ParsedUrl {
  scheme: string
  /** Lower case, with the port unless it is the scheme's own. */
  host: string
  path: string
  search: string
  hash: string
  origin: string
}

/** Where an address goes that a web view is about to open. */
export type UrlClass =
  | { kind: 'local' }
  | { kind: 'blocked' }
  /** To the system's browser. */
  | { kind: 'external'; url: string }
  /** Stays in the page, on the web app's own origin. */
  | { kind: 'games'; url: string; sameOrigin: boolean }
  /** A page that the app shows in its own way. */
  | { kind: 'app'; path: string }

/** Browsers read a backslash as a slash: what follows it is no part of the host. */
const ADDRESS = /^([a-z][a-z0-9+.-]*):\/\/([^/?#\\]*)([^?#]*)(\?[^#]*)?(#.*)?$/is
const ROOM_PATH = /^\/games\/[A-HJ-NP-Z2-9]{6}$/
const ROOM = /^\/games\/([A-HJ-NP-Z2-9]{6})(?![A-Z0-9])/i
const ARENA = /^\/arena\/([a-z0-9-]{1,32})(?![a-z0-9-])/i
/** A link at the end of a sentence brings its punctuation along. */
const HUB = /^\/games\/?[.,!?)\]]*$/i
const SERVICE_FILES = /^\/(uploads|api|download)(\/|$)/i

const DEFAULT_PORTS: Record<string, string> = { https: ':443', http: ':80' }

function hostOf(authority: string, scheme: string): string {
  const host = authority.toLowerCase().replace(/^[^@]*@/, '')
  const port = DEFAULT_PORTS[scheme]
  return port && host.endsWith(port) ? host.slice(0, -port.length) : host
}

export function parseUrl(value: unknown): ParsedUrl | null {
  const parts = ADDRESS.exec(String(value ?? '').trim())
  if (!parts) return null
  const [, written = '', authority = '', path, search = '', hash = ''] = parts
  const scheme = written.toLowerCase()
  const host = hostOf(authority, scheme)
  return { scheme, host, path: path || '/', search, hash, origin: `${scheme}://${host}` }
}

/** The service's hosts differ in this label only. */
export const bareHost = (host: string): string => host.replace(/^(www|web|meet)\./, '')

export const isGamesPath = (path: string): boolean => /^\/(games|arena)(\/|$)/i.test(path)

export const isGameRoomPath = (path: string): boolean => ROOM_PATH.test(path)

/** These games may be played with the phone held sideways. */
export const rotatesIn = (path: string): boolean => isGameRoomPath(path) || /^\/arena\/[a-z]+$/i.test(path)

/** The one form of a games path: the hub, a room or an arena. */
export function normalizeGamesPath(value: unknown): string | null {
  const path = String(value ?? '')
  const room = ROOM.exec(path)?.[1]
  if (room) return `/games/${room.toUpperCase()}`
  const arena = ARENA.exec(path)?.[1]
  if (arena) return `/arena/${arena.toLowerCase()}`
  return HUB.test(path) ? '/games' : null
}

const isWeb = (url: ParsedUrl) => url.scheme === 'http' || url.scheme === 'https'

const isSameSite = (url: ParsedUrl, site: ParsedUrl) =>
  url.host !== '' && bareHost(url.host) === bareHost(site.host)

export function gamesPathFromLink(link: unknown, webOrigin = WEB_URL): string | null {
  const url = parseUrl(link)
  const site = parseUrl(webOrigin)
  return url && site && isWeb(url) && isSameSite(url, site) ? normalizeGamesPath(url.path) : null
}

/** `stays`: which paths the asking screen shows itself. */
export function classifyUrl(
  address: unknown,
  webOrigin = WEB_URL,
  stays: (path: string) => boolean = isGamesPath,
): UrlClass {
  const text = String(address ?? '')
  if (/^about:(blank|srcdoc)/i.test(text)) return { kind: 'local' }
  const url = parseUrl(text)
  const site = parseUrl(webOrigin)
  if (!url || !site || !isWeb(url)) return { kind: 'blocked' }
  if (!isSameSite(url, site)) return { kind: 'external', url: text }
  if (stays(url.path)) {
    return {
      kind: 'games',
      url: site.origin + url.path + url.search + url.hash,
      sameOrigin: url.origin === site.origin,
    }
  }
  if (SERVICE_FILES.test(url.path)) return { kind: 'external', url: text }
  return { kind: 'app', path: url.path }
}

/** The address under which the page that hands over the session is loaded. */
export const bootBaseUrl = (webOrigin = WEB_URL, folder = '/games/'): string =>
  `${webOrigin.replace(/\/+$/, '')}${folder}?tavik-app`
