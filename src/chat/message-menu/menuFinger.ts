import { makeMutable } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import type { Box, Point } from '@/chat/bubbleTypes'
import { reactionIndexAt } from '@/chat/chatMotionRules'
import { haptic } from '@/ui/haptics'

/** How far the finger that opened the menu must move before it can pick. */
const SLOP = 12

interface BarBox extends Box {
  count: number
}

const UNMEASURED: BarBox = { x: 0, y: 0, width: 0, height: 0, count: 0 }

/** The emoji under the finger that opened the menu, -1 for none. */
export const fingerHover = makeMutable(-1)
/** Where the emojis of the open menu stand. */
export const barBox = makeMutable(UNMEASURED)
const fingerStart = makeMutable<Point>({ x: 0, y: 0 })
const fingerMoved = makeMutable(false)

let pickAt: ((index: number) => void) | null = null

const pickHovered = (index: number) => pickAt?.(index)
const tick = () => haptic('tick')

/** Makes the finger that presses at `start` able to slide on to an emoji. */
export function followMenuFinger(start: Point, pick: ((index: number) => void) | null): void {
  fingerHover.set(-1)
  fingerMoved.set(false)
  fingerStart.set(start)
  barBox.set(UNMEASURED)
  pickAt = pick
}

export function forgetMenuFinger(): void {
  pickAt = null
  fingerHover.set(-1)
  barBox.set(UNMEASURED)
}

/** The finger of a long press moves on, in window coordinates. */
export function menuFingerMove(x: number, y: number): void {
  'worklet'
  if (!fingerMoved.get()) {
    const start = fingerStart.get()
    if (Math.hypot(x - start.x, y - start.y) < SLOP) return
    fingerMoved.set(true)
  }
  const bar = barBox.get()
  const index = reactionIndexAt(x, y, bar.x, bar.y, bar.width, bar.height, bar.count)
  if (index === fingerHover.get()) return
  fingerHover.set(index)
  if (index >= 0) scheduleOnRN(tick)
}

export function menuFingerUp(): void {
  'worklet'
  const index = fingerHover.get()
  const moved = fingerMoved.get()
  fingerHover.set(-1)
  fingerMoved.set(false)
  if (moved && index >= 0) scheduleOnRN(pickHovered, index)
}
