import { type ReactNode, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { duration, easing } from './motion'

interface CrossFadeProps {
  showSecond: boolean
  first: ReactNode
  second: ReactNode
  size: number
  ms?: number
}

export function CrossFade({ showSecond, first, second, size, ms = duration.short }: CrossFadeProps) {
  const change = useSharedValue(Number(showSecond))
  useEffect(() => {
    change.set(withTiming(Number(showSecond), { duration: ms, easing: easing.outQuint }))
  }, [showSecond, ms, change])
  const leaving = useAnimatedStyle(() => ({
    opacity: 1 - change.get(),
    transform: [{ scale: 1 - 0.25 * change.get() }],
  }))
  const coming = useAnimatedStyle(() => ({
    opacity: change.get(),
    transform: [{ scale: 0.75 + 0.25 * change.get() }],
  }))
  return (
    <View style={{ width: size, height: size }}>
      <Animated.View style={[styles.centred, leaving]}>{first}</Animated.View>
      <Animated.View style={[styles.centred, coming]}>{second}</Animated.View>
    </View>
  )
}

const styles = StyleSheet.create({
  centred: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
})
