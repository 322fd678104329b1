import type { LegendListRef } from '@legendapp/list/react-native'
import { type RefObject, useCallback, useImperativeHandle, useRef } from 'react'
import type { LayoutChangeEvent } from 'react-native'
import { useLatest } from '@/ui/usePresence'
import type { MessageListHandle } from './messageListTypes'

/** A way of more screens than this is not scrolled through. */
const LEAP_SCREENS = 3

/** Takes the list to a row or to its end, and keeps what is read above a keyboard that comes. */
export function useListTravel(
  view: RefObject<LegendListRef | null>,
  handle: RefObject<MessageListHandle | null>,
  atBottom: boolean,
): { onLayout: (event: LayoutChangeEvent) => void } {
  const trip = useRef<object | null>(null)
  const height = useRef(0)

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
    async (goal: number | undefined, arrive: () => Promise<void> | undefined) => {
      const own = {}
      trip.current = own
      await approach(goal ?? 0)
      await arrive()
      if (trip.current === own) trip.current = null
    },
    [approach],
  )

  useImperativeHandle(
    handle,
    () => ({
      toNewest: () =>
        travel(view.current?.getState().contentLength, () => view.current?.scrollToEnd({ animated: true })),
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
    const lost = height.current && height.current - now
    height.current = now
    const state = view.current?.getState()
    if (!lost || !state || state.isFollowingEnd || trip.current) return
    // In a narrower or wider window rows change as well, and the list takes that for a scroll away from the end.
    if (atBottom) void view.current?.scrollToEnd({ animated: false })
    else void view.current?.scrollToOffset({ offset: Math.max(0, state.scroll + lost), animated: false })
  })
  return { onLayout }
}
