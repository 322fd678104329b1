import { StyleSheet, useWindowDimensions, View } from 'react-native'
import { useStore } from 'zustand'
import { t } from '@/i18n/text'
import { barIn, swapOut } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, shadows, textStyles } from '@/ui/theme'
import { recordTipMaxWidth } from './recordingRules'
import type { VoiceRecording } from './voiceRecording'

const TEXTS = { tooShort: 'chat.recTooShort', tooShortHold: 'chat.recTooShortHold' } as const

/** Says over the microphone why nothing was sent. */
export function RecordTip({ recording }: { recording: VoiceRecording }) {
  const { width } = useWindowDimensions()
  const tip = useStore(recording.store, (state) => state.tip)
  return (
    <View aria-live="polite" style={styles.place}>
      {tip && (
        <Moving
          key={tip.at}
          entering={barIn}
          exiting={swapOut}
          style={[styles.tip, { maxWidth: recordTipMaxWidth(width) }]}
        >
          <AppText numberOfLines={2} style={styles.text}>
            {t(TEXTS[tip.kind])}
          </AppText>
        </Moving>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  place: { position: 'absolute', right: 10, bottom: '100%', marginBottom: 12, pointerEvents: 'none' },
  tip: {
    paddingHorizontal: 14,
    paddingVertical: 9,
    borderRadius: 14,
    backgroundColor: colors.bgTertiary,
    boxShadow: shadows.menu,
  },
  text: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textPrimary },
})
