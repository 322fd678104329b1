import { WEB_URL } from '@/core/service/serviceAddress'
import { type BootOptions, bootHtml } from '../bootPage'
import { pageScript } from '../pageScript'
import { bootBaseUrl, classifyUrl, type UrlClass } from '../webPageRules'

const PATH = /^\/world\/(-?[1-9]\d{0,11})\/?$/

const WORLD_EVENT_PREFIXES = ['world:', 'channel:message:', 'channel:typing:', 'channel:voice:']
const WORLD_EVENTS = [
  'channel:read',
  'server:changed',
  'server:removed',
  'server:read',
  'stickers:update',
  'user:status',
  'user:statusSelf',
  'user:activity',
  'nickname:changed',
  'block:changed',
  'mute:changed',
]

/** Of a server's world, or of a conversation's room, whose id is negative. */
export const worldPath = (id: number): string => `/world/${Math.trunc(id)}`

/** The room of a conversation; 0 is no room. */
export const convRoom = (conversationId: unknown): number =>
  -Math.abs(Math.trunc(Number(conversationId) || 0)) || 0

export const isWorldPath = (path: string): boolean => PATH.test(path)

export function normalizeWorldPath(path: unknown): string | null {
  const id = PATH.exec(String(path ?? ''))?.[1]
  return id ? `/world/${id}` : null
}

/** The page that hands over the session stands under "/world/". */
export const staysInWorld = (path: string): boolean => isWorldPath(path) || path === '/world/'

export const classifyWorldUrl = (address: unknown, webOrigin = WEB_URL): UrlClass =>
  classifyUrl(address, webOrigin, staysInWorld)

export const worldBootBaseUrl = (webOrigin = WEB_URL): string => bootBaseUrl(webOrigin, '/world/')

export function worldBootHtml(options: Pick<BootOptions, 'token' | 'user' | 'path' | 'lang'>): string | null {
  return normalizeWorldPath(options.path) ? bootHtml({ ...options, normalize: normalizeWorldPath }) : null
}

export const worldPageScript = (): string =>
  pageScript({
    prefixes: WORLD_EVENT_PREFIXES,
    events: WORLD_EVENTS,
    stay: String.raw`^\/world\/-?\d+\/?$`,
    world: true,
  })
