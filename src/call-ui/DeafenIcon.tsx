import { useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { Icon } from '@/ui/Icon'
import { easing } from '@/ui/motion/motion'

export const IDLE_ICON = 14
const STRIKE = { duration: 120, easing: easing.out }
const THICKNESS = 1.75

interface DeafenIconProps {
  deafened: boolean
  color: string
  size?: number
}

/** Headphones, struck through while the sound is off. */
export function DeafenIcon({ deafened, color, size = IDLE_ICON }: DeafenIconProps) {
  const drawn = useSharedValue(Number(deafened))
  useEffect(() => {
    drawn.set(withTiming(Number(deafened), STRIKE))
  }, [deafened, drawn])
  const length = size + 3
  const strike = useAnimatedStyle(() => ({
    opacity: Number(drawn.get() > 0.01),
    transform: [{ rotate: '-45deg' }, { scaleX: drawn.get() }],
  }))
  const place = { width: length, left: (size - length) / 2, top: (size - THICKNESS) / 2 }
  return (
    <View style={{ width: size, height: size }}>
      <Icon name="headset" size={size} color={color} />
      <Animated.View style={[styles.strike, place, { backgroundColor: color }, strike]} />
    </View>
  )
}

const styles = StyleSheet.create({
  strike: { position: 'absolute', height: THICKNESS, borderRadius: 1 },
})
