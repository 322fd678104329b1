import { useCallback } from 'react'
import type { TextStyle } from 'react-native'
import { useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated'
import { easing } from './motion'

/** For lines that say what went wrong. */
export function useShake() {
  const x = useSharedValue(0)
  const shake = useCallback(() => {
    x.set(
      withSequence(
        withTiming(-6, { duration: 50, easing: easing.out }),
        withTiming(6, { duration: 60, easing: easing.inOut }),
        withTiming(-3, { duration: 60, easing: easing.inOut }),
        withTiming(0, { duration: 70, easing: easing.out }),
      ),
    )
  }, [x])
  const style = useAnimatedStyle<TextStyle>(() => ({ transform: [{ translateX: x.get() }] }))
  return { style, shake }
}
