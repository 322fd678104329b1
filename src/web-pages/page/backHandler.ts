import { postToApp } from './postToApp'

const OVERLAYS = '.fixed.inset-0, [role=dialog], [aria-modal=true]'
const HUB = /^\/games\/?$/i
const CLICK_AFTER_MS = 80

interface Fence {
  stays: (path: string) => boolean
  world: boolean
}

const isDrawn = (element: Element) => element.isConnected && element.getClientRects().length > 0

function pressEscape(): void {
  const key = { key: 'Escape', code: 'Escape', keyCode: 27, bubbles: true, cancelable: true }
  ;(document.activeElement ?? document.body).dispatchEvent(new KeyboardEvent('keydown', key))
}

/** The page's answer to the phone's back key. */
export function backHandler({ stays, world }: Fence): () => void {
  let handled: Element | null = null

  /** The whole world lies in a layer of its own, which is no dialog. */
  const isOverlay = (element: Element) =>
    !world || !element.classList.contains('world-root') || element.matches('[role=dialog], [aria-modal=true]')

  function closeOverlay(): boolean {
    const top = [...document.querySelectorAll(OVERLAYS)].filter((one) => isOverlay(one) && isDrawn(one)).pop()
    // One that ignored the key the last time must not hold the user.
    if (!top || top === handled) return false
    handled = top
    pressEscape()
    if (top.classList.contains('fixed')) {
      setTimeout(() => {
        if (isDrawn(top)) (top as HTMLElement).click()
      }, CLICK_AFTER_MS)
    }
    return true
  }

  function leaveWorldRoom(): boolean {
    if (!document.querySelector('[data-world-room]')) return false
    pressEscape()
    return true
  }

  function stepToHub(): boolean {
    const path = location.pathname
    if (!stays(path) || HUB.test(path)) return false
    const { idx } = Object(history.state) as { idx?: unknown }
    if (typeof idx === 'number' && idx > 0) {
      history.back()
      return true
    }
    const state = { usr: null, key: Math.random().toString(36).slice(2, 10), idx: idx ?? 0 }
    history.replaceState(state, '', '/games')
    dispatchEvent(new PopStateEvent('popstate', { state }))
    return true
  }

  return () => {
    let isHandled = closeOverlay()
    if (!isHandled) {
      handled = null
      isHandled = world ? leaveWorldRoom() : stepToHub()
    }
    postToApp({ type: 'back', handled: isHandled })
  }
}
