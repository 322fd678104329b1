import type { LegendListRef } from '@legendapp/list/react-native'
import { type RefObject, useCallback, useImperativeHandle, useRef } from 'react'
import type { LayoutChangeEvent } from 'react-native'
import { monotonicNow } from '@/platform/monotonic'
import { useLatest } from '@/ui/usePresence'
import type { MessageListHandle } from './messageListTypes'

/** A way of more screens than this is not scrolled through. */
const LEAP_SCREENS = 3
/** The steps in which a phone's keyboard moves follow each other sooner than this. */
const STEP_MS = 100

/** Takes the list to a row or to its end, and keeps what is read above a keyboard that comes. */
export function useListTravel(
  view: RefObject<LegendListRef | null>,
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
      const state = view.current?.getState()
      if (!state) return
      const way = goal - state.scroll
      if (Math.abs(way) <= state.scrollLength * LEAP_SCREENS) return
      const offset = Math.max(0, goal - Math.sign(way) * state.scrollLength)
      await view.current?.scrollToOffset({ offset, animated: false })
    },
    [view],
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
        const { contentLength = 0, scrollLength = 0 } = view.current?.getState() ?? {}
        return travel(contentLength - scrollLength, () => view.current?.scrollToEnd({ animated: true }))
      },
      toRow: (key) =>
        travel(view.current?.getState().positionByKey(key), () =>
          view.current?.scrollToKey({ key, viewPosition: 0.5, animated: true }),
        ),
    }),
    [travel, view],
  )

  const onLayout = useLatest(({ nativeEvent }: LayoutChangeEvent) => {
    const now = nativeEvent.layout.height
    // A covered screen may have none.
    if (now === 0) return
    const before = height.current
    height.current = now
    const state = view.current?.getState()
    if (!before || now === before || !state || state.isFollowingEnd || trip.current) return
    const { place, toldAt } = edge.current
    const time = monotonicNow()
    const end = time - toldAt < STEP_MS ? place : state.scroll + before
    edge.current = { place: end, toldAt: time }
    // In a narrower or wider window rows change as well, and the list takes that for a scroll away from the end.
    if (atBottom) void view.current?.scrollToEnd({ animated: false })
    else void view.current?.scrollToOffset({ offset: Math.max(0, end - now), animated: false })
  })
  return { onLayout }
}
