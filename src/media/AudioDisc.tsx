import { ActivityIndicator, StyleSheet } from 'react-native'
import { PressScale } from '@/ui/motion/PressScale'
import { colors, whiteA } from '@/ui/theme'
import { PlayPause } from './PlayPauseIcon'

interface AudioDiscProps {
  playing: boolean
  isOwn: boolean
  label: string
  onPress: () => void
  /** It has been asked for, and no sound has come yet. */
  loading?: boolean
}

/** Plays and pauses the sound of a message. */
export function AudioDisc({ playing, isOwn, label, onPress, loading = false }: AudioDiscProps) {
  const color = isOwn ? colors.bubbleMineText : colors.composerOnAccent
  return (
    <PressScale
      scaleTo={0.88}
      hitSlop={6}
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={[styles.disc, isOwn && styles.own]}
    >
      {loading ? (
        <ActivityIndicator size="small" color={color} />
      ) : (
        <PlayPause playing={playing} color={color} />
      )}
    </PressScale>
  )
}

const styles = StyleSheet.create({
  disc: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: colors.accent,
  },
  own: { backgroundColor: whiteA(0.2) },
})
