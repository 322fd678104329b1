import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native'
import { scrollDownVisible } from '@/chat/chatMotionRules'
import { later } from '@/core/later'
import { pause } from '@/core/pause'
import { duration } from '@/ui/motion/motion'
import { useLatest } from '@/ui/useLatest'
import type { ListStep } from './listMemory'
import type { RowScrollerHandle, TopRow } from './rowScrollerTypes'

/** Within this many px of the newest end a list counts as being there. */
const BOTTOM_PX = 60
const AT_BOTTOM = { atBottom: true, showDown: false }
/** A way of more screens than this is not scrolled through. */
const LEAP_SCREENS = 3
/** The steps in which a phone's keyboard moves follow each other sooner than this. */
const STEP_MS = 100
/** So long after a finger has begun to scroll the keyboard is gone. */
const KEYBOARD_MS = 500

export interface ListPlace {
  scroller: RefObject<RowScrollerHandle | null>
  onScroll: (event: NativeSyntheticEvent<NativeScrollEvent>) => void
  onDrag: () => void
  onLayout: (event: LayoutChangeEvent) => void
  onRowHeight: () => void
  atBottom: boolean
  showDown: boolean
  /** Rows from others that came while the newest end was out of view. */
  unseen: number
  toBottom: () => void
  toRow: (key: string) => void
}

/**
 * Where a conversation's list stands after whatever happens to it:
 *
 *                               at the newest message    further up
 *     the user scrolls          where that ends; just above the newest message counts as being there
 *     ⌄, or a jump              at the newest message, or with that row in the middle
 *     the user sends            at the newest message    at the newest message
 *     rows come, go or change   at the newest message    what is read stays where it is
 *     the view changes height   at the newest message    what stands at its lower edge stays there
 *     the window turns          at the newest message    the row at its upper edge stays there
 *
 * The rules below stand in the same order. To the fourth the list library keeps by itself.
 */
export function useListPlace(step: ListStep): ListPlace {
  const scroller = useRef<RowScrollerHandle>(null)
  const [place, setPlace] = useState(AT_BOTTOM)
  const hasRows = step.data.length > 0
  const { atBottom, showDown } = hasRows ? place : AT_BOTTOM
  useLayoutEffect(() => {
    if (!hasRows) setPlace(AT_BOTTOM)
  }, [hasRows])

  // The user scrolls.
  const size = useRef({ width: 0, height: 0 })
  /** Runs while the view changes its size: what scrolls then is not the user. */
  const resizing = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** What is read: the row at the upper edge of a view of that height. */
  const read = useRef({ row: null as TopRow | null, height: 0 })
  const look = useCallback(() => {
    const list = scroller.current
    if (!list || resizing.current) return
    read.current = { row: list.topRow(), height: size.current.height }
    const distance = list.distanceFromEnd()
    setPlace((old) => {
      const isAtBottom = distance < BOTTOM_PX
      const isDownShown = scrollDownVisible(distance, old.showDown)
      const same = old.atBottom === isAtBottom && old.showDown === isDownShown
      return same ? old : { atBottom: isAtBottom, showDown: isDownShown }
    })
  }, [])
  const onScroll = useCallback(
    ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const { width, height } = nativeEvent.layoutMeasurement
      // A browser scrolls what it has made larger before it tells of that.
      const isOther = Math.abs(width - size.current.width) >= 1 || Math.abs(height - size.current.height) >= 1
      if (!isOther) look()
    },
    [look],
  )
  /** A finger, ⌄ or a jump has the list for itself: no new size of the view moves it meanwhile. */
  const mover = useRef<object | null>(null)
  const take = useCallback(async (way: () => Promise<void>) => {
    mover.current = way
    await way()
    if (mover.current === way) mover.current = null
  }, [])
  // On a phone that closes the keyboard, whose steps would hold the finger back.
  const onDrag = useCallback(() => void take(() => pause(KEYBOARD_MS)), [take])

  // ⌄, or a jump. From far away the list first leaps to a screen before its goal: the way would be a blur.
  const travel = useCallback(
    (goal: number, arrive: () => Promise<void>) =>
      take(async () => {
        const from = scroller.current?.place()
        const way = from ? goal - from.top : 0
        if (from && Math.abs(way) > from.height * LEAP_SCREENS) {
          await scroller.current?.leapTo(Math.max(0, goal - Math.sign(way) * from.height))
        }
        await arrive()
      }),
    [take],
  )
  const toBottom = useCallback(() => {
    const list = scroller.current
    const { length = 0, height = 0 } = list?.place() ?? {}
    if (list) void travel(length - height, () => list.toEnd(true))
  }, [travel])
  const toRow = useCallback(
    (key: string) => {
      const list = scroller.current
      if (list) void travel(list.topOf(key) ?? 0, () => list.toRow(key))
    },
    [travel],
  )

  // The user sends.
  const arrived = useRef(step)
  useLayoutEffect(() => {
    if (arrived.current === step) return
    arrived.current = step
    if (step.own > 0 && !scroller.current?.followsEnd()) toBottom()
  }, [step, toBottom])

  // Rows come, go or change. Nothing scrolls when that happens below what is read.
  const callOff = useRef(() => {})
  const onRowHeight = useCallback(() => {
    callOff.current()
    callOff.current = later(duration.base, look)
  }, [look])
  useEffect(onRowHeight, [step, onRowHeight])
  const [unseen, setUnseen] = useState(0)
  useLayoutEffect(() => {
    if (atBottom) setUnseen(0)
  }, [atBottom])
  // Counted while drawing: an effect would have the whole screen drawn a second time for each message.
  const [counted, setCounted] = useState(step)
  if (counted !== step) {
    setCounted(step)
    if (!atBottom && step.incoming > 0) setUnseen(unseen + step.incoming)
  }

  // The view changes its height, or the window turns.
  const onLayout = useLatest(({ nativeEvent }: LayoutChangeEvent) => {
    const { width, height } = nativeEvent.layout
    const before = size.current
    // A covered screen may have none.
    if (height === 0) return
    size.current = { width, height }
    if (before.height === 0) return look()
    clearTimeout(resizing.current)
    resizing.current = setTimeout(() => {
      resizing.current = undefined
      look()
    }, STEP_MS)
    const list = scroller.current
    const { row, height: heightThen } = read.current
    const stays = atBottom ? 'end' : row
    if (!list || !stays || mover.current) return
    if (width !== before.width) {
      void list.keep(stays)
    } else if (stays !== 'end') {
      void list.leapToRow({ ...stays, above: stays.above + heightThen - height })
    } else if (!list.followsEnd()) {
      void list.toEnd(false)
    }
  })

  return { scroller, onScroll, onDrag, onLayout, onRowHeight, atBottom, showDown, unseen, toBottom, toRow }
}
