import { useEffect, useMemo, useRef } from 'react'
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native'
import { Gesture, GestureDetector } from 'react-native-gesture-handler'
import { useSharedValue, withSpring, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { duration, easing, spring } from '@/ui/motion/motion'
import { threshold } from '@/ui/motion/motionRules'
import { colors } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import { recordLockProgress, recordLockReached, recordRelease, recordSlide } from './recordingRules'
import type { ComposerRecording } from './useVoiceRecording'

const GONE = { duration: duration.fast }
const BACK = { duration: duration.short, easing: easing.outQuint }
const SLID = { duration: 200, easing: easing.in }
const LOCKED = { duration: duration.base, easing: easing.outQuint }

const RUNS = 0
const HAS_SLID = 1
const HAS_LOCKED = 2

interface MicButtonProps {
  recording: ComposerRecording
  enabled: boolean
}

/** Tapped, it records until told to stop; held, for as long as the finger stays. */
export function MicButton({ recording, enabled }: MicButtonProps) {
  const { width } = useWindowDimensions()
  const ended = useSharedValue(RUNS)
  /** The press that is under way has become a hold. */
  const isHold = useRef(false)
  const { drag, holdLocked, holdEnded } = recording
  const begin = useLatest(() => {
    isHold.current = true
    recording.holdBegan()
  })

  const gesture = useMemo(() => {
    const { holdOn, slide, dragX, dragY, lockP } = drag
    return Gesture.Pan()
      .enabled(enabled)
      .activateAfterLongPress(threshold.recordHoldMs)
      .shouldCancelWhenOutside(false)
      .onStart(() => {
        ended.set(RUNS)
        slide.set(1)
        dragX.set(0)
        dragY.set(0)
        lockP.set(0)
        holdOn.set(withSpring(1, spring.fastSpatial))
        scheduleOnRN(begin)
      })
      .onUpdate(({ translationX, translationY }) => {
        if (ended.get() !== RUNS) return
        const left = recordSlide(translationX, width)
        slide.set(left)
        dragX.set(Math.min(0, translationX))
        dragY.set(Math.min(0, translationY))
        lockP.set(recordLockProgress(translationY))
        if (left <= 0) {
          ended.set(HAS_SLID)
          holdOn.set(withTiming(0, SLID))
          scheduleOnRN(holdEnded, 'slid')
        } else if (recordLockReached(left, translationY)) {
          ended.set(HAS_LOCKED)
          holdOn.set(withTiming(0, LOCKED))
          scheduleOnRN(holdLocked)
        }
      })
      .onEnd((_, completed) => {
        if (ended.get() !== RUNS) return
        scheduleOnRN(holdEnded, completed ? recordRelease(false, slide.get()) : 'taken')
      })
      .onFinalize(() => {
        if (ended.get() === RUNS) holdOn.set(withTiming(0, GONE))
        dragX.set(withTiming(0, BACK))
        dragY.set(withTiming(0, BACK))
        lockP.set(withTiming(0, BACK))
      })
  }, [drag, enabled, width, ended, begin, holdEnded, holdLocked])

  // A button that goes is not told how its finger lifts.
  const { holdOn } = drag
  useEffect(() => () => holdOn.set(withTiming(0, GONE)), [holdOn])

  return (
    <GestureDetector gesture={gesture}>
      <View>
        <Pressable
          disabled={!enabled}
          accessibilityRole="button"
          accessibilityLabel={t('chat.voice')}
          accessibilityHint={t('chat.voiceHint')}
          onPressIn={() => (isHold.current = false)}
          onPress={() => !isHold.current && recording.tap()}
          style={styles.button}
        >
          <Icon name="mic" size={19} color={colors.composerOnAccent} strokeWidth={2} />
        </Pressable>
      </View>
    </GestureDetector>
  )
}

const styles = StyleSheet.create({
  button: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 19,
    backgroundColor: colors.accent,
  },
})
