import { useEffect, useMemo, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Gesture, GestureDetector } from 'react-native-gesture-handler'
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { monotonicNow } from '@/platform/device/monotonic'
import { adjustable } from '@/ui/fields/adjustable'
import { easing, spring } from '@/ui/motion/motion'
import { clamp } from '@/ui/motion/motionRules'
import { steadyDigits } from '@/ui/text/steadyDigits'
import { colors, textStyles } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import { useMeasured } from '@/ui/useMeasured'
import { playedShare, seekHoldLeft } from './glideRules'
import { formatTrackTime } from './trackRules'
import { useProgressGlide } from './useGlide'

const STEP_SEC = 10
const KNOB = 14
const KNOB_HELD = 1.45
const HAND_OVER = { duration: 160, easing: easing.outQuint }

/** What the bar shows: the player's position, the finger's, or the place sought until the player is there. */
const FOLLOWS = 0
const DRAGGED = 1
const HELD = 2

interface SeekBarProps {
  /** In seconds, as all times here. */
  position: number
  duration: number
  playing: boolean
  rate: number
  onSeek: (seconds: number) => void
}

export function SeekBar({ position, duration, playing, rate, onSeek }: SeekBarProps) {
  const share = playedShare(position, duration)
  const glided = useProgressGlide(share, playing, duration, rate)
  const width = useSharedValue(0)
  const state = useSharedValue(FOLLOWS)
  const dragAt = useSharedValue(0)
  const knob = useSharedValue(1)
  const toldSecond = useSharedValue(-1)
  const [dragSec, setDragSec] = useState<number | null>(null)
  const [hold, setHold] = useState<{ share: number; at: number } | null>(null)

  const commit = useLatest((target: number) => {
    setDragSec(null)
    setHold({ share: target, at: monotonicNow() })
    onSeek(target * duration)
  })

  const latestShare = useRef(share)
  useEffect(() => {
    latestShare.current = share
  }, [share])
  useEffect(() => {
    if (!hold) return
    let timer: ReturnType<typeof setTimeout>
    const check = () => {
      const left = seekHoldLeft(hold.share, share, monotonicNow() - hold.at, playing, duration, rate)
      if (left > 0) {
        timer = setTimeout(check, left)
        return
      }
      if (state.get() === HELD) {
        glided.set(hold.share)
        glided.set(withTiming(latestShare.current, HAND_OVER))
        state.set(FOLLOWS)
      }
      setHold(null)
    }
    timer = setTimeout(check, 0)
    return () => clearTimeout(timer)
  }, [hold, share, playing, duration, rate, state, glided])

  const gesture = useMemo(() => {
    const shareAt = (x: number) => {
      'worklet'
      return width.get() > 0 ? clamp(x / width.get(), 0, 1) : 0
    }
    const dragTo = (x: number) => {
      'worklet'
      const at = shareAt(x)
      dragAt.set(at)
      const second = Math.floor(at * duration)
      if (second === toldSecond.get()) return
      toldSecond.set(second)
      scheduleOnRN(setDragSec, at * duration)
    }
    const seekTo = (x: number) => {
      'worklet'
      const at = shareAt(x)
      dragAt.set(at)
      state.set(HELD)
      toldSecond.set(-1)
      scheduleOnRN(commit, at)
    }
    const pan = Gesture.Pan()
      .enabled(duration > 0)
      .activeOffsetX([-10, 10])
      .failOffsetY([-8, 8])
      .shouldCancelWhenOutside(false)
      .onStart(({ x }) => {
        state.set(DRAGGED)
        knob.set(withSpring(KNOB_HELD, spring.pop))
        dragTo(x)
      })
      .onUpdate(({ x }) => dragTo(x))
      .onEnd(({ x }, completed) => {
        if (completed) seekTo(x)
      })
      .onFinalize(() => {
        knob.set(withSpring(1, spring.pop))
        if (state.get() !== DRAGGED) return
        state.set(FOLLOWS)
        toldSecond.set(-1)
        scheduleOnRN(setDragSec, null)
      })
    const tap = Gesture.Tap()
      .enabled(duration > 0)
      .maxDistance(12)
      .onEnd(({ x }, completed) => {
        if (completed) seekTo(x)
      })
    return Gesture.Race(pan, tap)
  }, [duration, commit, width, state, dragAt, knob, toldSecond])

  const fillStyle = useAnimatedStyle(() => ({
    transform: [{ scaleX: state.get() === FOLLOWS ? glided.get() : dragAt.get() }],
  }))
  const knobStyle = useAnimatedStyle(() => ({
    transform: [
      { translateX: (state.get() === FOLLOWS ? glided.get() : dragAt.get()) * width.get() },
      { scale: knob.get() },
    ],
  }))
  const measured = useMeasured((size) => width.set(size.width))
  const shownSec = dragSec ?? (hold ? hold.share * duration : position)
  const step = (by: number) => duration > 0 && onSeek(clamp(position + by * STEP_SEC, 0, duration))
  return (
    <View>
      <GestureDetector gesture={gesture}>
        <View
          {...adjustable({ label: t('player.audioFile'), now: shownSec, max: duration, onStep: step })}
          {...measured}
          testID="seek-bar"
          style={styles.touch}
        >
          <View style={styles.track}>
            <Animated.View style={[styles.fill, fillStyle]} />
          </View>
          <Animated.View style={[styles.knob, knobStyle]} />
        </View>
      </GestureDetector>
      <View style={styles.times}>
        <Text style={[styles.time, steadyDigits(), dirStyle('ltr')]}>{formatTrackTime(shownSec)}</Text>
        <Text style={[styles.time, steadyDigits(), dirStyle('ltr')]}>
          {duration > 0 ? formatTrackTime(duration) : '–:––'}
        </Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  touch: { height: 28, justifyContent: 'center' },
  track: {
    height: 4,
    borderRadius: 2,
    overflow: 'hidden',
    backgroundColor: colors.bgTertiary,
    pointerEvents: 'none',
  },
  fill: { flex: 1, transformOrigin: 'left', backgroundColor: colors.accent },
  knob: {
    position: 'absolute',
    left: -KNOB / 2,
    width: KNOB,
    height: KNOB,
    borderRadius: KNOB / 2,
    backgroundColor: colors.accent,
    pointerEvents: 'none',
  },
  times: { flexDirection: 'row', justifyContent: 'space-between' },
  time: { ...textStyles.tiny, color: colors.textMuted },
})
