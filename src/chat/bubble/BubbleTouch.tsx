import { useMemo, useRef, useState } from 'react'
import { Gesture, GestureDetector } from 'react-native-gesture-handler'
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { swipeReplyOffset, swipeReplyReached } from '@/chat/chatMotionRules'
import { menuFingerMove, menuFingerUp } from '@/chat/message-menu/menuFinger'
import { TransitionView } from '@/platform/views/TransitionView'
import { haptic } from '@/ui/haptics'
import { easing, spring } from '@/ui/motion/motion'
import { threshold } from '@/ui/motion/motionRules'
import { transition } from '@/ui/motion/transition'
import { useLatest } from '@/ui/useLatest'
import {
  type BubbleTouchProps,
  DOUBLE_TAP_MS,
  SHADE_DELAY_MS,
  SNAP_BACK_MS,
  SWIPE_FAIL_Y,
} from './bubbleTouchTypes'
import { SwipeReplyIcon } from './SwipeReplyIcon'

const SNAP_BACK = { duration: SNAP_BACK_MS, easing: easing.decel }

/** Holding, swiping and double tapping a bubble. */
export function BubbleTouch({
  onHold,
  onSwipe,
  onDoubleTap,
  onPressed,
  shift,
  shiftMs = 200,
  style,
  children,
}: BubbleTouchProps) {
  const [swiping, setSwiping] = useState(false)
  const tx = useSharedValue(0)
  const fill = useSharedValue(0)
  const drawn = useSharedValue(false)
  const armed = useSharedValue(false)
  const held = useSharedValue(false)

  const hold = useLatest((x: number, y: number) => onHold?.(x, y))
  const reply = useLatest(() => onSwipe?.())
  /** Of the last two touches, whether a control within the bubble took them. */
  const taken = useRef([false, false])
  const doubleTap = useLatest((x: number, y: number) => {
    if (!taken.current.includes(true)) onDoubleTap?.(x, y)
  })
  const shadeTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const press = useLatest((pressed: boolean) => {
    clearTimeout(shadeTimer.current)
    if (pressed) shadeTimer.current = setTimeout(() => onPressed(true), SHADE_DELAY_MS)
    else onPressed(false)
  })
  const canHold = !!onHold
  const canSwipe = !!onSwipe
  const canDoubleTap = !!onDoubleTap

  const gesture = useMemo(() => {
    const longPress = Gesture.Pan()
      .enabled(canHold)
      .activateAfterLongPress(threshold.longPressMs)
      .onBegin(() => scheduleOnRN(press, true))
      .onStart((event) => {
        held.set(true)
        scheduleOnRN(press, false)
        scheduleOnRN(hold, event.absoluteX, event.absoluteY)
      })
      .onUpdate((event) => menuFingerMove(event.absoluteX, event.absoluteY))
      .onFinalize(() => {
        if (held.get()) menuFingerUp()
        held.set(false)
        scheduleOnRN(press, false)
      })
    const swipe = Gesture.Pan()
      .enabled(canSwipe)
      .activeOffsetX(-threshold.swipeReplyStart)
      .failOffsetY([-SWIPE_FAIL_Y, SWIPE_FAIL_Y])
      .onStart(() => {
        drawn.set(true)
        scheduleOnRN(setSwiping, true)
      })
      .onUpdate((event) => {
        tx.set(swipeReplyOffset(event.translationX))
        const reached = swipeReplyReached(tx.get())
        if (reached === armed.get()) return
        armed.set(reached)
        fill.set(withSpring(reached ? 1 : 0, spring.pop))
        if (reached) scheduleOnRN(haptic, 'impact')
      })
      .onEnd(() => {
        if (armed.get()) scheduleOnRN(reply)
      })
      .onFinalize(() => {
        if (!drawn.get()) return
        drawn.set(false)
        armed.set(false)
        tx.set(
          withTiming(0, SNAP_BACK, (finished) => {
            if (!finished) return
            fill.set(0)
            scheduleOnRN(setSwiping, false)
          }),
        )
      })
    const twice = Gesture.Tap()
      .enabled(canDoubleTap)
      .numberOfTaps(2)
      .maxDelay(DOUBLE_TAP_MS)
      .onEnd((event) => scheduleOnRN(doubleTap, event.absoluteX, event.absoluteY))
    return Gesture.Race(swipe, Gesture.Exclusive(longPress, twice))
  }, [canHold, canSwipe, canDoubleTap, hold, reply, doubleTap, press, tx, fill, drawn, armed, held])

  const follow = useAnimatedStyle(() => ({ transform: [{ translateX: tx.get() }] }))
  return (
    <>
      {swiping && <SwipeReplyIcon tx={tx} fill={fill} />}
      <GestureDetector gesture={gesture}>
        <Animated.View
          style={follow}
          onStartShouldSetResponderCapture={() => {
            taken.current = [taken.current[1]!, true]
            return false
          }}
          // Asked only when nothing within the bubble has taken the touch.
          onStartShouldSetResponder={() => {
            taken.current[1] = false
            return false
          }}
        >
          <TransitionView
            style={[style, transition('transform', shiftMs), { transform: [{ translateX: shift }] }]}
          >
            {children}
          </TransitionView>
        </Animated.View>
      </GestureDetector>
    </>
  )
}
