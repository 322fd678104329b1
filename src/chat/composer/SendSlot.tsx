import { memo, type ReactNode, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { createStore, useStore } from 'zustand'
import { MicButton } from '@/chat/recording/MicButton'
import { RecordCircle } from '@/chat/recording/RecordCircle'
import { recordGestureOn } from '@/chat/recording/recordingRules'
import type { ComposerRecording } from '@/chat/recording/useVoiceRecording'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { FadedView } from '@/ui/motion/FadedView'
import { duration, easing } from '@/ui/motion/motion'
import { PressScale } from '@/ui/motion/PressScale'
import { colors } from '@/ui/theme'
import { type ComposerDraft, isBlank } from './composerDraft'

/** What a composer without a microphone always says. */
const NO_RECORDING = createStore<{ mode: null }>(() => ({ mode: null }))
const CHANGE = { duration: duration.short, easing: easing.outQuint }

interface SendSlotProps {
  draft: ComposerDraft
  editing: boolean
  /** null where no voice notes are sent. */
  recording: ComposerRecording | null
  onSend: () => void
}

/**
 * The send button. Without a text there is the microphone in its place, or it rests; an edit without one
 * cannot be saved.
 */
export const SendSlot = memo(function SendSlot({ draft, editing, recording, onSend }: SendSlotProps) {
  const hasText = useStore(draft.store, ({ text }) => !isBlank(text))
  const mode = useStore(recording?.store ?? NO_RECORDING, (state) => state.mode)
  const isRecorded = mode === 'locked'
  const canSend = isRecorded || (hasText && mode === null)
  const rests = !canSend && !editing && mode === null
  const saves = editing && !isRecorded
  return (
    <View style={styles.slot}>
      {recording && <RecordCircle recording={recording} />}
      {recording && (
        // The finger that holds a recording needs the button, though it is out of sight.
        <SlotLayer on={rests} touchable={rests || mode === 'hold'}>
          <MicButton
            recording={recording}
            enabled={recordGestureOn({ voice: true, recording: mode !== null, editing, hasText })}
          />
        </SlotLayer>
      )}
      <SlotLayer on={rests && !recording}>
        <View style={[styles.circle, styles.resting]}>
          <Icon name="send" size={18} color={colors.textMuted} />
        </View>
      </SlotLayer>
      <SlotLayer on={canSend} touchable={canSend}>
        <PressScale
          scaleTo={0.9}
          disabled={!canSend}
          accessibilityRole="button"
          accessibilityLabel={t(isRecorded ? 'chat.sendVoice' : saves ? 'chat.saveEdit' : 'common.send')}
          onPress={onSend}
          style={[styles.circle, saves ? styles.save : styles.send]}
        >
          {saves ? (
            <Icon name="check" size={20} color={colors.textHeading} strokeWidth={2.4} />
          ) : (
            <Icon name="send" size={18} color={colors.composerOnAccent} strokeWidth={2} />
          )}
        </PressScale>
      </SlotLayer>
    </View>
  )
})

interface SlotLayerProps {
  on: boolean
  touchable?: boolean
  children: ReactNode
}

function SlotLayer({ on, touchable = false, children }: SlotLayerProps) {
  const shown = useSharedValue(on ? 1 : 0)
  useEffect(() => shown.set(withTiming(on ? 1 : 0, CHANGE)), [on, shown])
  const style = useAnimatedStyle(() => ({
    opacity: shown.get(),
    transform: [{ scale: 0.3 + 0.7 * shown.get() }],
  }))
  return (
    <FadedView away={!touchable} style={[styles.layer, style]}>
      {children}
    </FadedView>
  )
}

const SIDE = 38

const styles = StyleSheet.create({
  slot: { width: SIDE, height: SIDE },
  layer: StyleSheet.absoluteFill,
  circle: {
    width: SIDE,
    height: SIDE,
    borderRadius: SIDE / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  send: { backgroundColor: colors.accent },
  save: { backgroundColor: colors.composerSave },
  resting: { backgroundColor: colors.bgTertiary, opacity: 0.6 },
})
