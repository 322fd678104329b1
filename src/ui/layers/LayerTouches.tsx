import { type ReactNode, useLayoutEffect } from 'react'
import { type GestureResponderEvent, StyleSheet, View } from 'react-native'
import { create } from 'zustand'
import { monotonicNow } from '@/platform/device/monotonic'
import { washes } from '@/ui/theme'

/** From the first touch of a quick pair to the second one. */
const PAIR_MS = 500
/** How far the second one may lie from the first. */
const REACH = 40

interface Touch {
  x: number
  y: number
  at: number
}

let last: Touch = { x: 0, y: 0, at: -Infinity }
/** The last touch in a layer that has just gone. */
const useKept = create<{ touch: Touch | null }>(() => ({ touch: null }))

function note({ nativeEvent: { pageX, pageY } }: GestureResponderEvent): boolean {
  last = { x: pageX, y: pageY, at: monotonicNow() }
  return false
}

function keepLast(): void {
  const touch = last
  const left = touch.at + PAIR_MS - monotonicNow()
  if (left <= 0) return
  useKept.setState({ touch })
  setTimeout(() => useKept.setState((now) => (now.touch === touch ? { touch: null } : now)), left)
}

/** Over all that a layer may uncover: the second of two quick taps belongs to what the first one closed. */
export function SecondTapCatcher() {
  const touch = useKept((state) => state.touch)
  return touch && <View style={[styles.catcher, styles.spot, { left: touch.x, top: touch.y }]} />
}

/** Holds what covers the screen. While it leaves it still takes every touch, and does nothing with them. */
export function LayerTouches({ leaving, children }: { leaving: boolean; children: ReactNode }) {
  useLayoutEffect(() => keepLast, [])
  return (
    <View style={StyleSheet.absoluteFill} pointerEvents="box-none" onStartShouldSetResponderCapture={note}>
      {children}
      {leaving && <View style={[styles.catcher, StyleSheet.absoluteFill]} />}
      <SecondTapCatcher />
    </View>
  )
}

const styles = StyleSheet.create({
  // Through a ground without any colour Android lets gestures reach what lies below.
  catcher: { backgroundColor: washes.unseen },
  spot: { position: 'absolute', width: 2 * REACH, height: 2 * REACH, margin: -REACH },
})
