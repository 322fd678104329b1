import { useCallback, useEffect, useLayoutEffect, useState } from 'react'
import { StyleSheet, Text } from 'react-native'
import { Gesture, GestureDetector } from 'react-native-gesture-handler'
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { scheduleOnRN } from 'react-native-worklets'
import { detectDirection, dirStyle, isolate } from '@/i18n/direction'
import { KeepsTouch } from '@/ui/layers/LayerTouches'
import { easing, spring, springTo } from '@/ui/motion/motion'
import { rubberBand, toastShouldDismiss } from '@/ui/motion/motionRules'
import { topCardRoom } from '@/ui/OnTop'
import { colors, fonts, textStyles } from '@/ui/theme'
import { toastTimeLeft, useToast } from './toast'

const FROM = { ty: -20, op: 0, sc: 0.92 }
const REST = { ty: 0, op: 1, sc: 1 }
const GONE = { ty: -12, op: 0, sc: 0.96 }
const FADE_IN = { duration: 180, easing: easing.outQuint }
const REPLACE_MS = 110
const HIDE_MS = 175
const SWIPED_TO = -140
const SWIPE_OUT = { duration: 200, easing: easing.accel }
const DRAG_START = 6
const DRAG_DOWN_MAX = 14

/** The last toast whose entry was seen to its end: in another window it stands at rest at once. */
let enteredSeq = -1

function markEntered(seq: number): void {
  enteredSeq = seq
}

interface Shown {
  message: string
  icon: string | null
  seq: number
  /** Below a card that stood there when it came. */
  down: number
}

function currentToast(): Shown | null {
  const { message, icon, seq } = useToast.getState()
  return message ? { message, icon, seq, down: topCardRoom() } : null
}

function hideToast(seq: number): void {
  if (useToast.getState().seq === seq) useToast.getState().hide()
}

/** Draws the current toast, and the one before it until that has left. */
export function ToastCard() {
  const current = useToast()
  const [shown, setShown] = useState(currentToast)
  const [held, setHeld] = useState(false)
  const start = shown?.seq === enteredSeq ? REST : FROM
  const ty = useSharedValue(start.ty)
  const op = useSharedValue(start.op)
  const sc = useSharedValue(start.sc)
  const insets = useSafeAreaInsets()

  const shownSeq = shown?.seq ?? null
  const isCurrent = Boolean(current.message) && current.seq === shownSeq
  if (!shown && current.message) setShown(currentToast())

  const swapToCurrent = useCallback(() => setShown(currentToast()), [])

  useLayoutEffect(() => {
    if (shownSeq === null || shownSeq === enteredSeq) return
    ty.set(FROM.ty)
    op.set(FROM.op)
    sc.set(FROM.sc)
    ty.set(withSpring(REST.ty, spring.toast))
    sc.set(withSpring(REST.sc, spring.toast))
    op.set(
      withTiming(REST.op, FADE_IN, (finished) => {
        if (finished) scheduleOnRN(markEntered, shownSeq)
      }),
    )
  }, [shownSeq, ty, op, sc])

  useEffect(() => {
    if (shownSeq === null || isCurrent) return
    const exit = { duration: current.message ? REPLACE_MS : HIDE_MS, easing: easing.accel }
    sc.set(withTiming(GONE.sc, exit))
    ty.set(withTiming(GONE.ty, exit))
    op.set(
      withTiming(GONE.op, exit, (finished) => {
        if (finished) scheduleOnRN(swapToCurrent)
      }),
    )
  }, [shownSeq, isCurrent, current.message, current.seq, swapToCurrent, ty, op, sc])

  useEffect(() => {
    if (shownSeq === null || !isCurrent || held) return
    const timer = setTimeout(() => hideToast(shownSeq), toastTimeLeft(useToast.getState(), Date.now()))
    return () => clearTimeout(timer)
  }, [shownSeq, isCurrent, held])

  const motion = useAnimatedStyle(() => ({
    opacity: op.get(),
    transform: [{ translateY: ty.get() }, { scale: sc.get() }],
  }))

  if (!shown) return null

  const swipedAway = () => {
    hideToast(shown.seq)
    setShown(null)
  }
  const hide = () => hideToast(shown.seq)

  const drag = Gesture.Pan()
    .activeOffsetY([-DRAG_START, DRAG_START])
    .onBegin(() => {
      scheduleOnRN(setHeld, true)
    })
    .onUpdate(({ translationY }) => {
      ty.set(translationY < 0 ? translationY : rubberBand(translationY, 0, DRAG_DOWN_MAX))
    })
    .onEnd(({ translationY, velocityY }) => {
      if (!toastShouldDismiss(translationY, velocityY)) {
        ty.set(withSpring(0, springTo(spring.snap, velocityY)))
        return
      }
      op.set(withTiming(0, SWIPE_OUT))
      ty.set(
        withTiming(SWIPED_TO, SWIPE_OUT, (finished) => {
          if (finished) scheduleOnRN(swipedAway)
        }),
      )
    })
    // At every release: a toast that comes while this one flies off must not inherit the hold.
    .onFinalize(() => {
      scheduleOnRN(setHeld, false)
    })
  const tap = Gesture.Tap().onEnd(() => {
    scheduleOnRN(hide)
  })

  return (
    <KeepsTouch style={[styles.band, { top: insets.top + 10 + shown.down }]}>
      <GestureDetector gesture={Gesture.Exclusive(drag, tap)}>
        <Animated.View role="alert" aria-live="polite" style={[styles.card, motion]}>
          <Text style={[styles.text, dirStyle(detectDirection(shown.message))]}>
            {shown.icon ? `${isolate(shown.icon)}  ${shown.message}` : shown.message}
          </Text>
        </Animated.View>
      </GestureDetector>
    </KeepsTouch>
  )
}

const styles = StyleSheet.create({
  band: { position: 'absolute', left: 0, right: 0, alignItems: 'center' },
  card: {
    width: '88%',
    maxWidth: 480,
    paddingVertical: 12,
    paddingHorizontal: 16,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.bgSecondary,
    boxShadow: `0 8px 24px ${colors.overlay}`,
  },
  text: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textPrimary, textAlign: 'center' },
})
