import { useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated'
import { Icon } from '@/ui/Icon'
import { duration, easing, spring } from '@/ui/motion/motion'
import { clamp } from '@/ui/motion/motionRules'
import { colors } from '@/ui/theme'

const HIDE = { duration: duration.fast, easing: easing.in }

/** The round mark of a chosen row; the row itself tells its state to screen readers. */
export function SelectCheck({ on, size = 24 }: { on: boolean; size?: number }) {
  const chosen = useSharedValue(Number(on))
  useEffect(() => {
    chosen.set(on ? withSpring(1, spring.pop) : withTiming(0, HIDE))
  }, [on, chosen])

  const fill = useAnimatedStyle(() => ({
    opacity: clamp(1.6 * chosen.get(), 0, 1),
    transform: [{ scale: 0.55 + 0.45 * chosen.get() }],
  }))
  const mark = useAnimatedStyle(() => ({
    opacity: clamp(1.4 * chosen.get(), 0, 1),
    transform: [{ scale: Math.max(0, chosen.get()) }],
  }))
  const circle = { width: size, height: size, borderRadius: size / 2 }
  return (
    <View style={[styles.ring, circle]} aria-hidden importantForAccessibility="no-hide-descendants">
      <Animated.View style={[styles.disc, circle, fill]} />
      <Animated.View style={mark}>
        <Icon name="check" size={Math.round(0.58 * size)} color={colors.bgPrimary} strokeWidth={3} />
      </Animated.View>
    </View>
  )
}

const styles = StyleSheet.create({
  ring: { alignItems: 'center', justifyContent: 'center', borderWidth: 2, borderColor: colors.border },
  // Over the ring's border, too.
  disc: { position: 'absolute', top: -2, left: -2, backgroundColor: colors.accent },
})
