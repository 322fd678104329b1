import { buildInfo } from '@/platform/device/buildInfo'

// The top-level name is reserved, so a build without configuration can never talk to a stranger.
export const SITE_URL = 'https://tavik.example'
const PUBLIC_WEB_URL = 'https://web.tavik.example'
const PUBLIC_SITE = /^https:\/\/(www\.)?tavik\.example$/i

export const SERVER_URL = (buildInfo.serverUrl || SITE_URL).replace(/\/+$/, '')
export const API_URL = `${SERVER_URL}/api`
/** Where the games, world and shop pages live. */
export const WEB_URL = PUBLIC_SITE.test(SERVER_URL) ? PUBLIC_WEB_URL : SERVER_URL

/** A full address for a path that the service sent; null for anything but a text. */
export function absoluteUrl(path: string | null | undefined): string | null {
  if (!path || typeof path !== 'string') return null
  if (/^https?:\/\//i.test(path)) return path
  return path.startsWith('/') ? `${SERVER_URL}${path}` : `${SERVER_URL}/${path}`
}
