import { type MouseEvent, type PointerEvent, useCallback, useRef, useState } from 'react'
import { StyleSheet, type View } from 'react-native'
import { makeMutable, withSpring, withTiming } from 'react-native-reanimated'
import { swipeReplyOffset, swipeReplyReached } from '@/chat/chatMotionRules'
import { menuFingerMove, menuFingerUp } from '@/chat/message-menu/menuFinger'
import { elementOf } from '@/platform/views/elementOf.web'
import { LightView } from '@/platform/views/lightViews'
import { haptic } from '@/ui/haptics'
import { easing, spring } from '@/ui/motion/motion'
import { transition } from '@/ui/motion/transition'
import { type BubbleTouchProps, DOUBLE_TAP_MS, type ReplySwipe, SNAP_BACK_MS } from './bubbleTouchTypes'
import { followPointer, guardScroll, type PointerActs } from './followPointer.web'
import { SwipeReplyIcon } from './SwipeReplyIcon'

const SNAP_BACK = { duration: SNAP_BACK_MS, easing: easing.decel }

/** Draws a bubble aside by the finger, directly: React would draw the row again for every step. */
function replySwipe(
  area: HTMLElement,
  show: (swipe: ReplySwipe | null) => void,
  snapBack: { timer?: ReturnType<typeof setTimeout> },
  reply: () => void,
) {
  let swipe: ReplySwipe | null = null
  let armed = false
  return {
    start() {
      clearTimeout(snapBack.timer)
      swipe = { tx: makeMutable(0), fill: makeMutable(0) }
      area.style.transition = 'none'
      show(swipe)
    },
    move(dx: number) {
      const offset = swipeReplyOffset(dx)
      area.style.transform = `translateX(${offset}px)`
      swipe?.tx.set(offset)
      const reached = swipeReplyReached(offset)
      if (reached === armed) return
      armed = reached
      swipe?.fill.set(withSpring(reached ? 1 : 0, spring.pop))
      if (reached) haptic('impact')
    },
    end(released: boolean) {
      if (armed && released) reply()
      area.style.transition = `transform ${SNAP_BACK_MS}ms ease-out`
      area.style.transform = ''
      swipe?.tx.set(withTiming(0, SNAP_BACK))
      snapBack.timer = setTimeout(() => {
        area.style.transition = ''
        show(null)
      }, SNAP_BACK_MS)
    },
  }
}

/**
 * Holding, swiping and double tapping a bubble. The gesture library costs each of thousands of rows more than
 * the row itself, and lets the list scroll away under a finger that holds.
 */
export function BubbleTouch({
  onHold,
  onSwipe,
  onDoubleTap,
  onPressed,
  shift,
  shiftMs = 200,
  words,
  style,
  children,
}: BubbleTouchProps) {
  const area = useRef<HTMLElement | null>(null)
  const snapBack = useRef({})
  const downAt = useRef(0)
  const clickedAt = useRef(-Infinity)
  const [swipe, setSwipe] = useState<ReplySwipe | null>(null)

  const attach = useCallback((view: View | null) => {
    area.current = elementOf(view)
    return guardScroll(area.current)
  }, [])

  const down = ({ nativeEvent }: { nativeEvent: unknown }) => {
    const event = nativeEvent as PointerEvent['nativeEvent']
    if (!area.current || !event.isPrimary || event.button !== 0) return
    const acts: PointerActs = {
      press: onPressed,
      hold: onHold,
      swipe: onSwipe && replySwipe(area.current, setSwipe, snapBack.current, onSwipe),
      heldMove: menuFingerMove,
      heldUp: menuFingerUp,
    }
    downAt.current = event.timeStamp
    // A mouse marks words, and opens the menu with its other button.
    if (event.pointerType !== 'mouse') followPointer(event, acts)
  }
  // The clicks on a control within the bubble end there.
  const click = ({ nativeEvent, timeStamp, clientX, clientY }: MouseEvent) => {
    if ((nativeEvent as globalThis.PointerEvent).pointerType === 'mouse') return
    const isSecond = downAt.current - clickedAt.current <= DOUBLE_TAP_MS
    clickedAt.current = isSecond ? -Infinity : timeStamp
    if (isSecond) onDoubleTap?.(clientX, clientY)
  }

  const isActive = !!(onHold || onSwipe || onDoubleTap)
  const menu = (event: MouseEvent) => {
    const { pointerType } = event.nativeEvent as globalThis.PointerEvent
    // The browser's own menu has the address of a link.
    if (pointerType === 'mouse' && (event.target as Element).closest('a')) return
    event.preventDefault()
    // A finger's long press sends one, too.
    if (pointerType !== 'touch') onHold?.(event.clientX, event.clientY)
  }
  return (
    <>
      {swipe && <SwipeReplyIcon {...swipe} />}
      <LightView
        ref={attach}
        role="article"
        aria-label={words}
        tabIndex={-1}
        onPointerDown={isActive ? down : undefined}
        {...(isActive && { onClick: click, onContextMenu: menu })}
        style={[
          style,
          styles.area,
          shiftMs === 200 ? styles.shifting : transition('transform', shiftMs),
          shift !== 0 && { transform: [{ translateX: shift }] },
        ]}
      >
        {children}
      </LightView>
    </>
  )
}

const hasMouse = matchMedia('(hover: hover) and (pointer: fine)').matches

const styles = StyleSheet.create({
  area: { userSelect: hasMouse ? 'text' : 'none', touchAction: 'pan-y' } as object,
  shifting: transition('transform', 200),
})
