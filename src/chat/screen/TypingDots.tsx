import { useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated'
import { easing, useReduceMotion } from '@/ui/motion/motion'
import { colors } from '@/ui/theme'

const STEP = { duration: 320, easing: easing.decel }
const REST = { duration: 160 }
const DELAY_MS = 150
/** Where the dots stand when nothing may move. */
const STILL = 0.6

interface TypingDotsProps {
  color?: string
  size?: number
}

export function TypingDots({ color = colors.accent, size = 4.5 }: TypingDotsProps) {
  return (
    <View style={styles.row} aria-hidden importantForAccessibility="no-hide-descendants">
      {[0, 1, 2].map((place) => (
        <Dot key={place} place={place} color={color} size={size} />
      ))}
    </View>
  )
}

function Dot({ place, color, size }: Required<TypingDotsProps> & { place: number }) {
  const still = useReduceMotion()
  const rise = useSharedValue(0)
  useEffect(() => {
    if (still) {
      rise.set(STILL)
      return
    }
    const jump = withSequence(withTiming(1, STEP), withTiming(0, STEP), withTiming(0, REST))
    rise.set(0)
    rise.set(withDelay(place * DELAY_MS, withRepeat(jump, -1)))
    return () => cancelAnimation(rise)
  }, [still, place, rise])
  const style = useAnimatedStyle(() => ({
    opacity: 0.45 + 0.55 * rise.get(),
    transform: [{ translateY: -1.5 * rise.get() }, { scale: 0.8 + 0.4 * rise.get() }],
  }))
  const dot = { width: size, height: size, borderRadius: size / 2, backgroundColor: color }
  return <Animated.View style={[dot, style]} />
}

const styles = StyleSheet.create({
  row: { height: 10, flexDirection: 'row', alignItems: 'center', gap: 2.5 },
})
