import type { ReactNode } from 'react'
import type { ViewStyle } from 'react-native'
import type { SharedValue } from 'react-native-reanimated'

/** In px. A swipe that goes up or down this far first belongs to the list. */
export const SWIPE_FAIL_Y = 14
export const DOUBLE_TAP_MS = 250
export const SNAP_BACK_MS = 180
/** A finger that scrolls on must not flash every bubble that it touches. */
export const SHADE_DELAY_MS = 90

/** The way of a reply swipe: its offset in px, and how full the icon is. */
export interface ReplySwipe {
  tx: SharedValue<number>
  fill: SharedValue<number>
}

/** Finger positions are those of the window. A gesture without a handler is off. */
export interface BubbleTouchProps {
  onHold?: (x: number, y: number) => void
  onSwipe?: () => void
  onDoubleTap?: (x: number, y: number) => void
  onPressed: (pressed: boolean) => void
  /** Where the content stands beside its place, in px. */
  shift: number
  shiftMs?: number
  /** What a screen reader says of the row. */
  words: string
  style: ViewStyle[]
  children: ReactNode
}
