import { StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle } from 'react-native-reanimated'
import { Icon } from '@/ui/Icon'
import { accentA, colors, shadows } from '@/ui/theme'
import { RECORD_CIRCLE, RECORD_RING_GROW, RECORD_RING_REST } from './recordingRules'
import type { ComposerRecording } from './useVoiceRecording'

/** How much of the finger's way up the circle goes along. */
const UP = 0.35
const BADGE = 36

/** Under the finger while it holds a recording: the sound around it, the lock above it. */
export function RecordCircle({ recording }: { recording: ComposerRecording }) {
  const { drag, level } = recording
  const { holdOn, dragX, dragY, lockP } = drag
  const circle = useAnimatedStyle(() => ({
    opacity: Math.min(1, 1.5 * holdOn.get()),
    transform: [{ translateX: dragX.get() }, { translateY: UP * dragY.get() }, { scale: holdOn.get() }],
  }))
  const ring = useAnimatedStyle(() => ({
    opacity: 0.28 * holdOn.get(),
    transform: [
      { translateX: dragX.get() },
      { translateY: UP * dragY.get() },
      { scale: holdOn.get() * (RECORD_RING_REST + RECORD_RING_GROW * level.get()) },
    ],
  }))
  const badge = useAnimatedStyle(() => ({
    opacity: holdOn.get(),
    transform: [
      { translateY: 10 * (1 - holdOn.get()) - 22 * lockP.get() },
      { scale: 0.8 + 0.2 * holdOn.get() },
    ],
  }))
  const chevron = useAnimatedStyle(() => ({
    opacity: 1 - lockP.get(),
    transform: [{ translateY: -3 * lockP.get() }],
  }))
  return (
    <View aria-hidden style={styles.place}>
      <Animated.View style={[styles.round, ring]} />
      <Animated.View style={[styles.round, styles.circle, circle]}>
        <Icon name="mic" size={26} color={colors.composerOnAccent} strokeWidth={2} />
      </Animated.View>
      <Animated.View style={[styles.badge, badge]}>
        <Icon name="lock" size={16} color={colors.textPrimary} />
        <Animated.View style={chevron}>
          <Icon name="chevron-up" size={14} color={colors.textSecondary} />
        </Animated.View>
      </Animated.View>
    </View>
  )
}

const OVER = (RECORD_CIRCLE - 38) / 2

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    top: -OVER,
    left: -OVER,
    width: RECORD_CIRCLE,
    height: RECORD_CIRCLE,
    pointerEvents: 'none',
  },
  round: { ...StyleSheet.absoluteFill, borderRadius: RECORD_CIRCLE / 2, backgroundColor: colors.accent },
  circle: { alignItems: 'center', justifyContent: 'center', boxShadow: `0 4px 18px ${accentA(0.35)}` },
  badge: {
    position: 'absolute',
    bottom: RECORD_CIRCLE + 6,
    left: (RECORD_CIRCLE - BADGE) / 2,
    width: BADGE,
    alignItems: 'center',
    paddingVertical: 9,
    gap: 4,
    borderRadius: BADGE / 2,
    backgroundColor: colors.bgTertiary,
    boxShadow: shadows.menu,
  },
})
