import { entering, exiting } from './layoutMotion'
import type { TimedRun } from './layoutMotionTypes'
import { duration, easing, spring } from './motion'

const LIST = { duration: duration.base, easing: easing.list } satisfies TimedRun
const OUT = { duration: duration.fast, easing: easing.accel } satisfies TimedRun
const FADE_IN = { duration: duration.fast, easing: easing.outQuint } satisfies TimedRun
const LANDED = { ...LIST, lands: true } satisfies TimedRun

const fadeIn = { from: 0, to: 1, run: FADE_IN }
const fadeOut = { from: 1, to: 0, run: OUT }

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
