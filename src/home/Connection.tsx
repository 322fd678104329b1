import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { t } from '@/i18n/text'
import { useReduceMotion } from '@/ui/motion/motion'
import { OneLine } from '@/ui/text/OneLine'
import { fonts, textStyles } from '@/ui/theme'
import { home } from './homeColors'
import { panelRow } from './panelSides'

const CYCLE = { duration: 2400, easing: Easing.linear }
const CYCLES = 3
/** The share of a cycle in which the ring grows; it rests in the others. */
const GROWS = 0.7

interface ConnectionProps {
  live: boolean
  /** Until then nothing moves: a hidden ring costs each frame of the app's first seconds as well. */
  wasSeen: boolean
}

/** Whether news comes by itself. */
export function Connection({ live, wasSeen }: ConnectionProps) {
  const color = live ? home.ink : home.gold
  const pulses = !useReduceMotion() && live && wasSeen
  return (
    <View style={[styles.row, { flexDirection: panelRow() }]}>
      <View>
        {pulses && <Pulse color={color} />}
        <View style={[styles.dot, { backgroundColor: color }]} />
      </View>
      <OneLine style={[styles.text, { color }]}>{t(live ? 'srv.live' : 'status.connecting')}</OneLine>
    </View>
  )
}

/** A ring that runs from the dot a few times, then is gone until the next connection. */
function Pulse({ color }: { color: string }) {
  const cycle = useSharedValue(0)
  const [done, setDone] = useState(false)
  useEffect(() => {
    cycle.set(
      withRepeat(withTiming(1, CYCLE), CYCLES, false, (finished) => {
        if (finished) scheduleOnRN(setDone, true)
      }),
    )
    return () => cancelAnimation(cycle)
  }, [cycle])
  const ring = useAnimatedStyle(() => {
    const grown = Math.min(1, cycle.get() / GROWS)
    return { opacity: 0.55 * (1 - grown), transform: [{ scale: 1 + 1.7 * grown }] }
  })
  return done ? null : <Animated.View style={[styles.ring, { borderColor: color }, ring]} />
}

const styles = StyleSheet.create({
  row: { alignItems: 'center', gap: 7 },
  dot: { width: 7, height: 7, borderRadius: 3.5 },
  ring: { ...StyleSheet.absoluteFill, borderRadius: 3.5, borderWidth: 1 },
  text: { ...textStyles.hint, fontFamily: fonts.semibold },
})
