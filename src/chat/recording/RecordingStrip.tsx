import { useEffect } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withRepeat, withTiming } from 'react-native-reanimated'
import { useStore } from 'zustand'
import { dirStyle } from '@/i18n/direction'
import { localDigits, t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { barIn, swapOut } from '@/ui/motion/chatAnim'
import { easing, useReduceMotion } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { AppText } from '@/ui/text/AppText'
import { steadyDigits } from '@/ui/text/steadyDigits'
import { colors, textStyles } from '@/ui/theme'
import type { RecordDrag } from './recordDrag'
import { recordClock, recordSlideHintOpacity, recordStripEndInset } from './recordingRules'
import type { ComposerRecording } from './useVoiceRecording'

/** From the strip's end to the middle of the microphone. */
const TO_MICROPHONE = 21

/** Covers the field while a voice note is recorded. */
export function RecordingStrip({ recording }: { recording: ComposerRecording }) {
  const mode = useStore(recording.store, (state) => state.mode)
  const isOver = useStore(recording.store, (state) => state.isOver)
  if (!mode) return null
  const locked = mode === 'locked'
  return (
    <Moving testID="recording" entering={barIn} exiting={swapOut} style={styles.strip}>
      {locked ? (
        <IconButton
          icon="trash"
          label={t('chat.cancelRecording')}
          size={20}
          color={colors.danger}
          onPress={() => recording.finish(false)}
          style={styles.trash}
        />
      ) : (
        <View style={styles.gap} />
      )}
      <Dot blinks={!isOver} />
      <Clock recording={recording} />
      {locked ? (
        <AppText maxFontSizeMultiplier={1.2} numberOfLines={1} side="left" style={styles.state}>
          {t(isOver ? 'player.voiceMessage' : 'chat.recording')}
        </AppText>
      ) : (
        <SlideHint drag={recording.drag} />
      )}
    </Moving>
  )
}

function Clock({ recording }: { recording: ComposerRecording }) {
  const seconds = useStore(recording.store, (state) => state.seconds)
  return (
    <Text maxFontSizeMultiplier={1.2} style={[styles.clock, steadyDigits(), dirStyle('ltr')]}>
      {localDigits(recordClock(seconds))}
    </Text>
  )
}

function Dot({ blinks }: { blinks: boolean }) {
  const still = useReduceMotion() || !blinks
  const shown = useSharedValue(1)
  useEffect(() => {
    if (still) shown.set(1)
    else shown.set(withRepeat(withTiming(0.25, { duration: 500, easing: easing.inOut }), -1, true))
  }, [still, shown])
  const style = useAnimatedStyle(() => ({ opacity: shown.get() }))
  return <Animated.View style={[styles.dot, style]} />
}

function SlideHint({ drag: { slide, dragX } }: { drag: RecordDrag }) {
  const style = useAnimatedStyle(() => ({
    opacity: recordSlideHintOpacity(slide.get()),
    transform: [{ translateX: dragX.get() }],
  }))
  return (
    <View style={styles.hintPlace}>
      <Animated.View style={[styles.hint, style]}>
        <Icon name="chevron-left" size={15} color={colors.textMuted} />
        <AppText maxFontSizeMultiplier={1.2} numberOfLines={1} style={styles.hintText}>
          {t('chat.slideToCancel')}
        </AppText>
      </Animated.View>
    </View>
  )
}

const styles = StyleSheet.create({
  strip: {
    ...StyleSheet.absoluteFill,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 4,
    borderRadius: 20,
    backgroundColor: colors.composerBg,
  },
  trash: { width: 38, height: 38 },
  gap: { width: 8 },
  dot: { width: 9, height: 9, marginHorizontal: 6, borderRadius: 4.5, backgroundColor: colors.danger },
  clock: { ...textStyles.label, minWidth: 42, color: colors.textPrimary },
  state: { ...textStyles.note, flex: 1, paddingHorizontal: 8, color: colors.textSecondary },
  hintPlace: {
    flex: 1,
    alignItems: 'flex-end',
    marginRight: recordStripEndInset(TO_MICROPHONE),
    overflow: 'hidden',
  },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  hintText: { ...textStyles.note, flexShrink: 1, color: colors.textMuted },
})
