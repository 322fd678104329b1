import type { ForegroundState } from '@/platform/types'

const LOOK_AGAIN_MS = 1000

const page = typeof document === 'undefined' ? null : document

const isVisible = () => page?.visibilityState !== 'hidden'

export const foreground: ForegroundState = {
  isActive: isVisible,
  listen(listener) {
    if (!page) return () => {}
    const onChange = () => listener(isVisible())
    page.addEventListener('visibilitychange', onChange)
    return () => page.removeEventListener('visibilitychange', onChange)
  },
}

const isLookedAt = () => isVisible() && page?.hasFocus() !== false

/** Whether the user looks at the app: its window may stand beside the one that they work in. */
export const attention: ForegroundState = {
  isActive: isLookedAt,
  listen(listener) {
    if (!page) return () => {}
    let last = isLookedAt()
    let timer: ReturnType<typeof setTimeout> | undefined
    const look = () => {
      clearTimeout(timer)
      // Where the focus lies in a frame of the page, only that frame hears of its coming and going.
      if (page.activeElement?.tagName === 'IFRAME') timer = setTimeout(look, LOOK_AGAIN_MS)
      if (isLookedAt() === last) return
      last = !last
      listener(last)
    }
    const lookSoon = () => {
      clearTimeout(timer)
      timer = setTimeout(look)
    }
    const changes = [
      [page, 'visibilitychange'],
      [window, 'focus'],
      [window, 'blur'],
    ] as const
    for (const [place, event] of changes) place.addEventListener(event, lookSoon)
    return () => {
      clearTimeout(timer)
      for (const [place, event] of changes) place.removeEventListener(event, lookSoon)
    }
  },
}
