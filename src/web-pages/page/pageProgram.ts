import { backHandler } from './backHandler'
import { createEventFilter, type PageConfig } from './eventFilter'
import { filterSockets } from './filterSockets'
import { guard } from './guard'
import { pathFence } from './pathFence'
import { postToApp } from './postToApp'
import { refuseDevices, refuseWorkers } from './refuseDevices'

const HIDDEN = '.boot-splash, body > div[role=status] { display: none !important }'
const LOOK_EVERY_MS = 120
const MOST_LOOKS = 1000

type Page = typeof globalThis & { __tavikApp?: object }

/** Runs in every page before the page's own content, and fits the service's web app to life in this one. */
export function install(config: PageConfig): void {
  const page = globalThis as Page
  if (page.__tavikApp) return
  const stay = new RegExp(config.stay, 'i')
  const stays = (path: string) => stay.test(path)
  const filter = createEventFilter(config)

  page.__tavikApp = {
    // The web view itself shrinks while the keyboard is shown.
    keyboard: 'resize',
    ...(config.world && { world: 1 }),
    filterPayload: filter.filterPayload,
    back: backHandler({ stays, world: config.world }),
  }
  filterSockets(filter)
  refuseDevices()
  refuseWorkers()
  guard(() => sessionStorage.setItem('tavik.udpViable', '0'))
  pathFence(stays)
  guard(hideParts)
  tellWhenDrawn()
}

/** The app has a cover of its own, and each load brings the newest version anyway. */
function hideParts(): void {
  const hide = () => {
    const style = document.createElement('style')
    style.textContent = HIDDEN
    document.documentElement.append(style)
  }
  if (document.documentElement) hide()
  else addEventListener('DOMContentLoaded', hide)
}

function tellWhenDrawn(): void {
  let looks = 0
  const timer = setInterval(() => {
    looks += 1
    const isDrawn = document.getElementById('root')?.firstElementChild
    if (isDrawn || looks > MOST_LOOKS) clearInterval(timer)
    if (isDrawn) postToApp({ type: 'ready', path: location.pathname })
  }, LOOK_EVERY_MS)
}
