import { Pressable, StyleSheet } from 'react-native'
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { home } from '@/home/homeColors'
import { t } from '@/i18n/text'
import { haptic } from '@/ui/haptics'
import { Icon } from '@/ui/Icon'
import { easing, spring } from '@/ui/motion/motion'
import { colors } from '@/ui/theme'

interface StarButtonProps {
  favorite: boolean
  onPress: () => void
}

export function StarButton({ favorite, onPress }: StarButtonProps) {
  const scale = useSharedValue(1)
  const style = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }))
  const press = () => {
    if (!favorite) haptic('select')
    const swing = favorite ? { to: 0.8, duration: 80 } : { to: 1.35, duration: 110 }
    scale.set(
      withSequence(
        withTiming(swing.to, { duration: swing.duration, easing: easing.out }),
        withSpring(1, spring.pop),
      ),
    )
    onPress()
  }
  return (
    <Pressable
      accessibilityRole="button"
      aria-pressed={favorite}
      accessibilityLabel={t(favorite ? 'srv.unfavorite' : 'srv.favorite')}
      hitSlop={6}
      onPress={press}
      style={styles.button}
    >
      <Animated.View style={style}>
        <Icon name="star" size={14} color={favorite ? home.gold : colors.textMuted} filled={favorite} />
      </Animated.View>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center' },
})
