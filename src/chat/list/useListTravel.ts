import { type RefObject, useCallback, useEffect, useImperativeHandle, useRef } from 'react'
import { Dimensions, type LayoutChangeEvent } from 'react-native'
import { monotonicNow } from '@/platform/device/monotonic'
import { useLatest } from '@/ui/useLatest'
import type { MessageListHandle } from './messageListTypes'
import type { RowScrollerHandle, TopRow } from './rowScrollerTypes'

/** A way of more screens than this is not scrolled through. */
const LEAP_SCREENS = 3
/** The steps in which a phone's keyboard moves follow each other sooner than this. */
const STEP_MS = 100
/** A turned window's rows have their new places within this time. */
const TURN_MS = 1000

/** Takes the list to a row or to its end, and keeps in sight what is read when a keyboard comes or the window turns. */
export function useListTravel(
  scroller: RefObject<RowScrollerHandle | null>,
  handle: RefObject<MessageListHandle | null>,
  atBottom: boolean,
): { onLayout: (event: LayoutChangeEvent) => void; onScroll: () => void } {
  const trip = useRef<object | null>(null)
  const size = useRef({ width: 0, height: 0 })
  /** Where the view ends in the list: during a move the list tells of its scrolling a few steps late. */
  const edge = useRef({ place: 0, toldAt: -Infinity })
  /** When the list last stood still: one that grows near its end is pushed there before it tells of that. */
  const rest = useRef({ place: 0, followsEnd: true })
  const restTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** In a browser the window tells of its turning before the rows change; a phone may tell later than the list. */
  const turned = useRef({ topRow: null as TopRow | null, toldAt: 0 })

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

  useEffect(() => {
    const turning = Dimensions.addEventListener('change', () => {
      turned.current = { topRow: scroller.current?.topRow() ?? null, toldAt: monotonicNow() }
    })
    return () => turning.remove()
  }, [scroller])

  const onScroll = useCallback(() => {
    clearTimeout(restTimer.current)
    restTimer.current = setTimeout(() => {
      const list = scroller.current
      const seen = list?.place()
      if (list && seen) rest.current = { place: seen.top + seen.height, followsEnd: list.followsEnd() }
    }, STEP_MS)
  }, [scroller])

  const onLayout = useLatest(({ nativeEvent }: LayoutChangeEvent) => {
    const { width, height } = nativeEvent.layout
    // A covered screen may have none.
    if (height === 0) return
    const before = size.current
    size.current = { width, height }
    onScroll()
    const hasTurned = width !== before.width
    const list = scroller.current
    const seen = list?.place()
    if (!before.height || !list || !seen || trip.current) return
    if (list.followsEnd() && (atBottom || rest.current.followsEnd)) return
    if (height === before.height && !hasTurned) return
    // In a narrower or wider window rows change as well, and the list takes that for a scroll away from the end.
    if (atBottom) return void list.toEnd(false)
    const time = monotonicNow()
    if (hasTurned) {
      const { topRow, toldAt } = turned.current
      if (topRow && time - toldAt < TURN_MS) void list.keepTopRow(topRow)
      return
    }
    const { place, toldAt } = edge.current
    const isPushed = height > before.height && seen.top + height > seen.length - 1
    const seenEnd = isPushed ? rest.current.place : seen.top + before.height
    const end = time - toldAt < STEP_MS ? place : seenEnd
    edge.current = { place: end, toldAt: time }
    void list.leapTo(Math.max(0, end - height))
  })
  return { onLayout, onScroll }
}
