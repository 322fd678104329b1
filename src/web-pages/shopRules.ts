import { WEB_URL } from '@/core/service/serviceAddress'
import { type BootOptions, bootHtml } from './bootPage'
import { pageScript } from './pageScript'
import { bootBaseUrl, classifyUrl, type UrlClass } from './webPageRules'

/** Where the things stand that the user owns. */
export const WARDROBE_PATH = '/shop?tab=mine'

const BOOT_PATH = /^(\/shop(?:\/[\w-]{1,40})?)\/?(\?tab=[a-z]{1,20})?$/
const PAGE_PATH = /^\/(?:shop|pay)(?:\/[\w-]{1,80})?\/?$/

const SHOP_EVENT_PREFIXES = ['shop:']
const SHOP_EVENTS = [
  'badges:changed',
  'badges:defs',
  'user:status',
  'user:statusSelf',
  'nickname:changed',
  'block:changed',
]

/** The one form of a path that the shop can be opened on. */
export function normalizeShopPath(path: unknown): string | null {
  const [, page, tab = ''] = BOOT_PATH.exec(String(path ?? '')) ?? []
  return page ? page + tab : null
}

export const isShopPath = (path: string): boolean => PAGE_PATH.test(path)

/** The page that hands over the session stands under "/shop/". */
export const staysInShop = (path: string): boolean => isShopPath(path) || path === '/shop/'

export const classifyShopUrl = (address: unknown, webOrigin = WEB_URL): UrlClass =>
  classifyUrl(address, webOrigin, staysInShop)

export const shopBootBaseUrl = (webOrigin = WEB_URL): string => bootBaseUrl(webOrigin, '/shop/')

export const shopBootHtml = ({
  path,
  ...session
}: Pick<BootOptions, 'token' | 'user' | 'path' | 'lang'>): string =>
  bootHtml({ ...session, path: normalizeShopPath(path) ?? '/shop', normalize: normalizeShopPath })

export const shopPageScript = (): string =>
  pageScript({
    prefixes: SHOP_EVENT_PREFIXES,
    events: SHOP_EVENTS,
    stay: String.raw`^\/(shop|pay)(\/|$)`,
    world: false,
  })
