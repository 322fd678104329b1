import { useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { duration, useReduceMotion } from '@/ui/motion/motion'

const BARS = [
  { height: 0.4, active: 1 },
  { height: 0.75, active: 0.45 },
  { height: 1, active: 0.7 },
  { height: 0.55, active: 1 },
]

interface EqBarsProps {
  /** Somebody speaks. */
  active: boolean
  color: string
  size?: number
}

export function EqBars({ active, color, size = 16 }: EqBarsProps) {
  const isStill = useReduceMotion()
  const progress = useSharedValue(Number(active))
  useEffect(() => {
    progress.set(withTiming(Number(active), { duration: isStill ? 0 : duration.fast }))
  }, [active, isStill, progress])
  return (
    <View
      pointerEvents="none"
      style={[styles.bars, { width: size, height: size, gap: Math.max(1.5, size * 0.09) }]}
    >
      {BARS.map((bar, place) => (
        <Bar key={place} {...bar} size={size} color={color} progress={progress} />
      ))}
    </View>
  )
}

interface BarProps {
  height: number
  active: number
  size: number
  color: string
  progress: { get(): number }
}

function Bar({ height, active, size, color, progress }: BarProps) {
  const stretch = useAnimatedStyle(() => ({
    transform: [{ scaleY: 1 + (active - 1) * progress.get() }],
  }))
  const width = Math.max(2, Math.round(size * 0.13))
  const look = {
    width,
    height: Math.round(size * 0.78 * height),
    borderRadius: width / 2,
    backgroundColor: color,
  }
  return <Animated.View style={[look, stretch]} />
}

const styles = StyleSheet.create({
  bars: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
})
