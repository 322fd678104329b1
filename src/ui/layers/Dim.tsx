import { useEffect } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated'
import { t } from '@/i18n/text'
import { timing } from '@/ui/motion/motion'
import { dimAmount } from '@/ui/motion/motionRules'
import { washes } from '@/ui/theme'

interface DimProps {
  visible?: boolean
  /** The caller's own value from 0 to 1; without it the layer fades by itself. */
  progress?: SharedValue<number>
  /** Opacity when fully shown. */
  amount?: number
  onPress?: () => void
  durationMs?: number
}

/** The black that darkens what lies below a menu, and closes it when pressed. */
export function Dim({ visible = true, progress, amount = dimAmount.menu, onPress, durationMs }: DimProps) {
  const own = useSharedValue(0)
  const followed = progress !== undefined

  useEffect(() => {
    if (followed) return
    const fade = { ...timing.dim, duration: durationMs || timing.dim.duration }
    own.set(withTiming(visible ? 1 : 0, fade))
  }, [visible, followed, durationMs, own])

  const shade = useAnimatedStyle(() => ({ opacity: (progress ?? own).get() * amount }))
  const layer = <Animated.View style={[StyleSheet.absoluteFill, styles.black, shade]} pointerEvents="none" />

  if (!onPress) {
    return (
      <View style={StyleSheet.absoluteFill} aria-hidden importantForAccessibility="no-hide-descendants">
        {layer}
      </View>
    )
  }
  return (
    <Pressable
      style={styles.press}
      disabled={!visible}
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={t('common.close')}
    >
      {layer}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  black: { backgroundColor: washes.dim },
  press: { ...StyleSheet.absoluteFill, cursor: 'auto', outlineOffset: -5 },
})
