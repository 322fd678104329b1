import { type RefObject, useCallback, useImperativeHandle, useRef } from 'react'
import type { LayoutChangeEvent } from 'react-native'
import { monotonicNow } from '@/platform/device/monotonic'
import { useLatest } from '@/ui/useLatest'
import type { MessageListHandle } from './messageListTypes'
import type { RowScrollerHandle } from './rowScrollerTypes'

/** A way of more screens than this is not scrolled through. */
const LEAP_SCREENS = 3
/** The steps in which a phone's keyboard moves follow each other sooner than this. */
const STEP_MS = 100

/** Takes the list to a row or to its end, and keeps what is read above a keyboard that comes. */
export function useListTravel(
  scroller: RefObject<RowScrollerHandle | null>,
  handle: RefObject<MessageListHandle | null>,
  atBottom: boolean,
): { onLayout: (event: LayoutChangeEvent) => void } {
  const trip = useRef<object | null>(null)
  const height = useRef(0)
  /** Where the view ends in the list: during a move the list tells of its scrolling a few steps late. */
  const edge = useRef({ place: 0, toldAt: -Infinity })

  /** From far away the list first leaps to a screen before the goal: the way would be a blur. */
  const approach = useCallback(
    async (goal: number) => {
      const place = scroller.current?.place()
      if (!place) return
      const way = goal - place.top
      if (Math.abs(way) <= place.height * LEAP_SCREENS) return
      await scroller.current?.leapTo(Math.max(0, goal - Math.sign(way) * place.height))
    },
    [scroller],
  )

  const travel = useCallback(
    async (goal = 0, arrive: () => Promise<void> | undefined) => {
      const own = {}
      trip.current = own
      await approach(goal)
      await arrive()
      if (trip.current === own) trip.current = null
    },
    [approach],
  )

  useImperativeHandle(
    handle,
    () => ({
      toNewest() {
        const { length = 0, height = 0 } = scroller.current?.place() ?? {}
        return travel(length - height, () => scroller.current?.toEnd(true))
      },
      toRow: (key) => travel(scroller.current?.topOf(key), () => scroller.current?.toRow(key)),
    }),
    [travel, scroller],
  )

  const onLayout = useLatest(({ nativeEvent }: LayoutChangeEvent) => {
    const now = nativeEvent.layout.height
    // A covered screen may have none.
    if (now === 0) return
    const before = height.current
    height.current = now
    const list = scroller.current
    const seen = list?.place()
    if (!before || now === before || !list || !seen || list.followsEnd() || trip.current) return
    const { place, toldAt } = edge.current
    const time = monotonicNow()
    const end = time - toldAt < STEP_MS ? place : seen.top + before
    edge.current = { place: end, toldAt: time }
    // In a narrower or wider window rows change as well, and the list takes that for a scroll away from the end.
    if (atBottom) void list.toEnd(false)
    else void list.leapTo(Math.max(0, end - now))
  })
  return { onLayout }
}
