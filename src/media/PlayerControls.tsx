import { StyleSheet, View } from 'react-native'
import { t, type TextKey } from '@/i18n/text'
import { IconButton } from '@/ui/IconButton'
import type { IconName } from '@/ui/iconPaths'
import { PressScale } from '@/ui/motion/PressScale'
import { everyTap } from '@/ui/quickTaps'
import { colors } from '@/ui/theme'
import { usePlayer } from './playerStore'
import { PlayPauseIcon } from './PlayPauseIcon'
import { RESTART_AFTER_SEC } from './queueRules'
import { RateButton } from './RateButton'

interface PlayerControlsProps {
  /** Of the track in its queue, counted from 1. */
  place: { index: number; total: number } | null
}

export function PlayerControls({ place }: PlayerControlsProps) {
  const playing = usePlayer((state) => state.playing)
  const canRestart = usePlayer((state) => state.position > RESTART_AFTER_SEC)
  const { toggle, next, prev, stop } = usePlayer.getState()
  const hasNext = place !== null && place.index < place.total
  const hasPrevious = place !== null && place.index > 1
  return (
    <View style={styles.row} {...everyTap}>
      <RateButton textSize={12} style={styles.small} />
      <SkipButton icon="skip-back" text="player.prev" dim={!hasPrevious && !canRestart} onPress={prev} />
      <PressScale
        scaleTo={0.92}
        accessibilityRole="button"
        accessibilityLabel={t(playing ? 'player.pause' : 'player.play')}
        onPress={toggle}
        style={styles.play}
      >
        <PlayPauseIcon playing={playing} size={26} color={colors.bgPrimary} />
      </PressScale>
      <SkipButton icon="skip-forward" text="player.next" dim={!hasNext} disabled={!hasNext} onPress={next} />
      <IconButton
        icon="stop"
        label={t('player.close')}
        size={14}
        color={colors.textSecondary}
        onPress={stop}
        style={styles.small}
      />
    </View>
  )
}

interface SkipButtonProps {
  icon: IconName
  text: TextKey
  dim: boolean
  disabled?: boolean
  onPress: () => void
}

const SkipButton = ({ icon, text, dim, disabled, onPress }: SkipButtonProps) => (
  <IconButton
    icon={icon}
    label={t(text)}
    size={22}
    disabled={disabled}
    onPress={onPress}
    style={[styles.skip, dim && styles.dim]}
  />
)

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  small: {
    width: 44,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: 10,
  },
  skip: { width: 48, height: 48, borderRadius: 24 },
  dim: { opacity: 0.35 },
  play: {
    width: 62,
    height: 62,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 31,
    backgroundColor: colors.accent,
  },
})
