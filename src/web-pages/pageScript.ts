import type { PageConfig } from './page/eventFilter'
import { PAGE_PROGRAM } from './page/programTexts'
import { callPage, scriptValue } from './scriptText'

const GAME_EVENT_PREFIXES = ['game:', 'agar:']
const GAME_EVENTS = [
  'stickers:update',
  'user:status',
  'user:statusSelf',
  'user:activity',
  'nickname:changed',
  'block:changed',
  'mute:changed',
]

/** Runs in a page before the page's own content. */
export const pageScript = (config: PageConfig): string =>
  `(() => { ${PAGE_PROGRAM} program.install(${scriptValue({ ...config, world: Boolean(config.world) })}) })(); true`

export const gamesPageScript = (): string =>
  pageScript({
    prefixes: GAME_EVENT_PREFIXES,
    events: GAME_EVENTS,
    stay: String.raw`^\/(games|arena)(\/|$)`,
    world: false,
  })

/** Offers the phone's back key to the page. */
export const BACK_JS = callPage('back')
