import { type ReactNode, useEffect } from 'react'
import type { StyleProp, ViewStyle } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { easing } from './motion'

interface TurnProps {
  turned: boolean
  deg?: number
  ms?: number
  children: ReactNode
  style?: StyleProp<ViewStyle>
}

export function Turn({ turned, deg = 180, ms = 200, children, style }: TurnProps) {
  const turn = useSharedValue(Number(turned))
  useEffect(() => {
    turn.set(withTiming(Number(turned), { duration: ms, easing: easing.standard }))
  }, [turned, ms, turn])
  const rotation = useAnimatedStyle(() => ({ transform: [{ rotate: `${turn.get() * deg}deg` }] }))
  return <Animated.View style={[style, rotation]}>{children}</Animated.View>
}
