import { scheduleOnUI } from 'react-native-worklets'
import { entering, exiting, exitingWhile, makeExitSwitch, rowLayout } from './layoutMotion'
import type { TimedRun } from './layoutMotionTypes'
import { duration, easing, spring } from './motion'

export { rowLayout } from './layoutMotion'

const LIST = { duration: duration.base, easing: easing.list } satisfies TimedRun
const OUT = { duration: duration.fast, easing: easing.accel } satisfies TimedRun
const FADE_IN = { duration: duration.fast, easing: easing.outQuint } satisfies TimedRun
const LANDED = { ...LIST, lands: true } satisfies TimedRun

const fadeIn = { from: 0, to: 1, run: FADE_IN }
const fadeOut = { from: 1, to: 0, run: OUT }

/** For a list that takes its item layout as a factory. */
export const ROW_LAYOUT = { build: () => rowLayout }

export const rowSlideIn = entering({ y: { from: { share: 1, least: 24 }, to: 0, run: LANDED } })

export const popIn = entering({ opacity: fadeIn, scale: { from: 0.4, to: 1, run: spring.pop } })
export const popOut = exiting({ opacity: fadeOut, scale: { from: 1, to: 0.4, run: OUT } })

export const swapIn = entering({ opacity: fadeIn })
export const swapOut = exiting({ opacity: fadeOut })

export const barIn = entering({
  opacity: { from: 0, to: 1, run: LIST },
  y: { from: 14, to: 0, run: LIST },
})
export const barOut = exiting({ opacity: fadeOut, y: { from: 0, to: 10, run: OUT } })

const ROW_EXITS_MS = 500
const rowExitsAllowed = makeExitSwitch()
let closeTimer: ReturnType<typeof setTimeout> | undefined

// On the UI thread in the order of the calls, so that a close never overtakes a later open.
function allowRowExits(allowed: boolean): void {
  scheduleOnUI(() => {
    'worklet'
    rowExitsAllowed.set(allowed)
  })
}

/** Rows removed in the next half second go visibly; a list replaced as a whole loses its rows at once. */
export function openRowExits(): void {
  allowRowExits(true)
  clearTimeout(closeTimer)
  closeTimer = setTimeout(() => allowRowExits(false), ROW_EXITS_MS)
}

export const rowCollapseOut = exitingWhile(rowExitsAllowed, {
  opacity: fadeOut,
  scale: { from: 1, to: 0.92, run: OUT },
})
