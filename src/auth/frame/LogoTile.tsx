import { type ReactNode, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated'
import { authColors, authGradients } from '@/auth/authColors'
import { gradientFill } from '@/platform/views/gradient'
import { useReduceMotion } from '@/ui/motion/motion'

const FLOAT = { duration: 5000, easing: Easing.inOut(Easing.sin) }
const POINTS = [0, 0.5, 1]
const LIFT = [0, -7, 0]
const TILT = [-2, 2, -2]

/** The icon of a gate, floating over the form. */
export function LogoTile({ children }: { children: ReactNode }) {
  const still = useReduceMotion()
  const progress = useSharedValue(0)

  useEffect(() => {
    progress.set(still ? 0 : withRepeat(withTiming(1, FLOAT), -1))
    return () => cancelAnimation(progress)
  }, [still, progress])

  const float = useAnimatedStyle(() => ({
    transform: [
      { translateY: interpolate(progress.get(), POINTS, LIFT) },
      { rotate: `${interpolate(progress.get(), POINTS, TILT)}deg` },
    ],
  }))

  return (
    <Animated.View aria-hidden style={[styles.place, float]}>
      <View style={styles.ring} />
      <View style={[styles.tile, gradientFill(authGradients.tile)]}>{children}</View>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  place: { alignSelf: 'center', width: 76, height: 76, marginBottom: 18 },
  tile: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 24,
    boxShadow: '0 10px 30px rgba(64,212,144,0.35)',
  },
  ring: {
    position: 'absolute',
    left: -7,
    top: -7,
    width: 90,
    height: 90,
    borderRadius: 29,
    borderWidth: 2,
    borderColor: authColors.tileHalo,
  },
})
