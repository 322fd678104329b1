import { useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { useCallPrefs, volumeOf } from '@/calls/callPrefs'
import { VOLUME } from '@/calls/callPrefsRules'
import { t } from '@/i18n/text'
import { IconButton } from '@/ui/IconButton'
import { duration, easing } from '@/ui/motion/motion'
import { everyTap } from '@/ui/quickTaps'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { steadyDigits } from '@/ui/text/steadyDigits'
import { colors, fonts, textStyles } from '@/ui/theme'

const CHANGE = { duration: duration.fast, easing: easing.outQuint }

interface VolumeRowProps {
  userId: number
  /** In percent. */
  volume: number
}

/** How loud the user hears somebody. */
export function VolumeRow({ userId, volume }: VolumeRowProps) {
  // Asks anew: quick presses come faster than the row is drawn.
  const change = (by: number) => useCallPrefs.getState().setVolume(userId, volumeOf(userId) + by)
  return (
    <>
      <AppText style={styles.label}>{t('call.volumeForYou')}</AppText>
      <View style={styles.row} {...everyTap}>
        <StepButton
          icon="minus"
          label={t('call.volumeDown')}
          disabled={volume <= VOLUME.min}
          onPress={() => change(-VOLUME.step)}
        />
        <VolumeTrack fraction={volume / VOLUME.max} />
        <OneLine style={[styles.value, steadyDigits()]}>{t('call.volumePct', { n: volume })}</OneLine>
        <StepButton
          icon="plus"
          label={t('call.volumeUp')}
          disabled={volume >= VOLUME.max}
          onPress={() => change(VOLUME.step)}
        />
      </View>
    </>
  )
}

interface StepButtonProps {
  icon: 'plus' | 'minus'
  label: string
  disabled: boolean
  onPress: () => void
}

const StepButton = (props: StepButtonProps) => (
  <IconButton
    {...props}
    size={18}
    color={colors.textPrimary}
    hitSlop={6}
    style={[styles.step, props.disabled && styles.disabled]}
  />
)

function VolumeTrack({ fraction }: { fraction: number }) {
  const filled = useSharedValue(fraction)
  useEffect(() => {
    filled.set(withTiming(fraction, CHANGE))
  }, [fraction, filled])
  const fill = useAnimatedStyle(() => ({ transform: [{ scaleX: filled.get() }] }))
  return (
    <View style={styles.track}>
      <Animated.View style={[styles.fill, fill]} />
    </View>
  )
}

const styles = StyleSheet.create({
  label: { ...textStyles.note, fontFamily: fonts.medium, paddingHorizontal: 12, color: colors.textSecondary },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10, paddingHorizontal: 12 },
  step: {
    width: 36,
    height: 36,
    borderRadius: 18,
    backgroundColor: colors.bgTertiary,
  },
  disabled: { opacity: 0.4 },
  track: { flex: 1, height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: colors.bgTertiary },
  fill: { ...StyleSheet.absoluteFill, transformOrigin: 'left', backgroundColor: colors.accent },
  value: {
    ...textStyles.body,
    fontFamily: fonts.semibold,
    minWidth: 46,
    color: colors.textPrimary,
    textAlign: 'center',
  },
})
