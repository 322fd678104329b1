import { threshold } from '@/ui/motion/motionRules'
import { SHADE_DELAY_MS, SWIPE_FAIL_Y } from './bubbleTouchTypes'

/** In px: a finger that moves on further than this is not holding. */
const HOLD_SLOP = 10
/** A click that belongs to a finished gesture comes within this time. */
const LATE_CLICK_MS = 50

export interface PointerActs {
  press(pressed: boolean): void
  /** Each of these may be off. */
  hold?(x: number, y: number): void
  swipe?: { start(): void; move(dx: number): void; end(released: boolean): void }
  /** The holding finger, until it lifts. */
  heldMove(x: number, y: number): void
  heldUp(): void
}

let holding = false

/**
 * A browser begins to scroll with the first move that nobody objects to, even after a long hold. It asks only
 * listeners that were there when the finger came down.
 */
export function guardScroll(area: HTMLElement | null): (() => void) | undefined {
  if (!area) return
  const guard = (event: TouchEvent) => {
    if (holding && event.cancelable) event.preventDefault()
  }
  area.addEventListener('touchmove', guard, { passive: false })
  return () => area.removeEventListener('touchmove', guard)
}

const swallow = (event: Event) => {
  event.preventDefault()
  event.stopPropagation()
}

/** Follows one finger, or the mouse, from its touch to its lift. */
export function followPointer(down: PointerEvent, acts: PointerActs): void {
  let phase: 'pressed' | 'held' | 'swiping' = 'pressed'
  const listening = new AbortController()
  const { signal } = listening

  const shadeTimer = setTimeout(() => acts.press(true), SHADE_DELAY_MS)
  const holdTimer = setTimeout(() => {
    if (!acts.hold) return
    phase = 'held'
    holding = true
    acts.press(false)
    acts.hold(down.clientX, down.clientY)
  }, threshold.longPressMs)

  const calm = () => {
    clearTimeout(shadeTimer)
    clearTimeout(holdTimer)
    acts.press(false)
  }
  const finish = () => {
    calm()
    listening.abort()
    holding = false
    if (phase === 'pressed') return
    // It lands on what lies there now: the ground of the menu that was just opened.
    document.addEventListener('click', swallow, true)
    setTimeout(() => document.removeEventListener('click', swallow, true), LATE_CLICK_MS)
  }

  const isOther = (event: PointerEvent) => event.pointerId !== down.pointerId

  const move = (event: PointerEvent) => {
    if (isOther(event)) return
    const dx = event.clientX - down.clientX
    const dy = event.clientY - down.clientY
    if (phase === 'held') return acts.heldMove(event.clientX, event.clientY)
    if (phase === 'swiping') return acts.swipe?.move(dx)
    if (Math.hypot(dx, dy) > HOLD_SLOP) calm()
    if (Math.abs(dy) > SWIPE_FAIL_Y) return finish()
    if (acts.swipe && dx <= -threshold.swipeReplyStart) {
      phase = 'swiping'
      calm()
      acts.swipe.start()
      acts.swipe.move(dx)
    }
  }

  const lift = (event: PointerEvent) => {
    if (isOther(event)) return
    if (phase === 'held') acts.heldUp()
    if (phase === 'swiping') acts.swipe?.end(event.type === 'pointerup')
    finish()
  }

  // On the document: the menu may open between the finger and the bubble.
  document.addEventListener('pointermove', move, { signal })
  document.addEventListener('pointerup', lift, { signal })
  document.addEventListener('pointercancel', lift, { signal })
}
