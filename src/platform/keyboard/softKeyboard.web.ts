import type { SoftKeyboard } from '@/platform/types'
import { isTextField } from './textFocus.web'

/** Less than this is a browser bar moving, not a keyboard. */
const LEAST_HEIGHT = 100

const viewport = typeof window === 'undefined' ? null : (window.visualViewport ?? null)

function height(): number {
  // Zooming in shrinks the visual viewport too.
  if (!viewport || viewport.scale > 1.01) return 0
  // An iPhone's browser may shrink `innerHeight` with what is seen.
  const covered = Math.round(document.documentElement.clientHeight - viewport.height)
  return covered >= LEAST_HEIGHT ? covered : 0
}

const isUsed = () => typeof window !== 'undefined' && window.matchMedia('(pointer: coarse)').matches

/** Where real keys write, this would only take the focus from the field. */
function hide(): void {
  if (!isUsed()) return
  const focused = document.activeElement
  if (focused instanceof HTMLElement && isTextField(focused)) focused.blur()
}

export const softKeyboard: SoftKeyboard = {
  isUsed,
  isShown: () => height() > 0,
  height,
  hide,
  // Browsers tie the keyboard to the focus.
  hideKeepingFocus: hide,
  listen(listener) {
    if (!viewport) return () => {}
    let last = height()
    const onResize = () => {
      const now = height()
      // An iPhone's browser moves the whole page up to show the field. The app makes room for it instead.
      if (now > 0) window.scrollTo(0, 0)
      if (now === last) return
      last = now
      listener(now)
    }
    viewport.addEventListener('resize', onResize)
    return () => viewport.removeEventListener('resize', onResize)
  },
}
