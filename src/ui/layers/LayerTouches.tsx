import { type ReactNode, useLayoutEffect, useState } from 'react'
import { type GestureResponderEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { create } from 'zustand'
import { monotonicNow } from '@/platform/device/monotonic'
import { PAIR_MS } from '@/ui/quickTapRules'
import { washes } from '@/ui/theme'

/** How far the second of two quick taps may stray. What has just come under the finger is not meant yet. */
const REACH = 40

interface Touch {
  x: number
  y: number
}

/** The touch that has just closed or opened something. */
const useKept = create<{ touch: Touch | null }>(() => ({ touch: null }))

function createKeeper() {
  let last: Touch = { x: 0, y: 0 }
  let at = -Infinity
  return {
    note({ nativeEvent: { pageX: x, pageY: y } }: GestureResponderEvent): boolean {
      last = { x, y }
      at = monotonicNow()
      return false
    },
    keep(): void {
      const touch = last
      const left = at + PAIR_MS - monotonicNow()
      if (left <= 0) return
      useKept.setState({ touch })
      setTimeout(() => useKept.setState((now) => (now.touch === touch ? { touch: null } : now)), left)
    },
  }
}

/** Hears every touch. */
const everywhere = createKeeper()

interface KeepsTouchProps {
  style: StyleProp<ViewStyle>
  /** What stands in it now: when that changes, the old has gone too. */
  holds?: string
  children: ReactNode
}

/** Keeps the place of its last touch for a moment after it has gone. For screens, and whatever lies over them. */
export function KeepsTouch({ style, holds, children }: KeepsTouchProps) {
  const [{ note, keep }] = useState(createKeeper)
  useLayoutEffect(() => keep, [keep, holds])
  const noteTouch = (event: GestureResponderEvent) => everywhere.note(event) || note(event)
  return (
    <View style={style} pointerEvents="box-none" onStartShouldSetResponderCapture={noteTouch}>
      {children}
    </View>
  )
}

/** Over all that a touch may bring: the second of two quick taps belongs to what the first one met. */
export function SecondTapCatcher() {
  const touch = useKept((state) => state.touch)
  return touch && <View style={[styles.catcher, styles.spot, { left: touch.x, top: touch.y }]} />
}

/** Holds what covers the screen. While it leaves it still takes every touch, and does nothing with them. */
export function LayerTouches({ leaving, children }: { leaving: boolean; children: ReactNode }) {
  useLayoutEffect(() => everywhere.keep(), [])
  return (
    <KeepsTouch style={StyleSheet.absoluteFill}>
      {children}
      {leaving && <View style={[styles.catcher, StyleSheet.absoluteFill]} />}
      <SecondTapCatcher />
    </KeepsTouch>
  )
}

const styles = StyleSheet.create({
  // Through a ground without any colour Android lets gestures reach what lies below.
  catcher: { backgroundColor: washes.unseen },
  spot: { position: 'absolute', width: 2 * REACH, height: 2 * REACH, margin: -REACH },
})
