import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { JUMP_SETTLE_MS, scrollDownVisible } from '@/chat/chatMotionRules'
import { monotonicNow } from '@/platform/device/monotonic'
import { useSettled } from '@/ui/useSettled'
import { createListMemory } from './listMemory'
import { markFresh } from './messageKeys'
import type { MessageListHandle, MessageListInput, MessageListState } from './messageListTypes'
import { useRowSelection } from './useRowSelection'

const SETTLE_MS = 600
/** Within this many px of the newest end a list counts as being there. */
const BOTTOM_PX = 60
const AT_BOTTOM = { atBottom: true, showDown: false }

/** The state behind a conversation's list, made once for each. */
export function useMessageList({ messages, myId }: MessageListInput): MessageListState {
  const [memory] = useState(createListMemory)
  const listRef = useRef<MessageListHandle>(null)
  const [place, setPlace] = useState(AT_BOTTOM)
  const [unseen, setUnseen] = useState(0)
  const [jump, setJump] = useState({ id: 0, at: 0 })
  const isJumping = useSettled(jump.at, JUMP_SETTLE_MS) !== jump.at

  const step = memory.step(messages, myId)
  const { data } = step
  const hasRows = data.length > 0
  const { atBottom, showDown } = hasRows ? place : AT_BOTTOM
  const selection = useRowSelection(data)

  // The cells read these marks as they are made, which happens before any effect.
  const marked = useRef<typeof step | null>(null)
  if (marked.current !== step) {
    marked.current = step
    if (atBottom && step.fresh.length) markFresh(step.fresh.map(memory.keyer.keyOf), 'slide')
  }

  useEffect(() => {
    if (!hasRows || memory.settled) return
    const timer = setTimeout(() => {
      memory.settled = true
    }, SETTLE_MS)
    return () => clearTimeout(timer)
  }, [hasRows, memory])

  const toBottom = useCallback(() => void listRef.current?.toNewest(), [])

  useLayoutEffect(() => {
    if (!hasRows) setPlace(AT_BOTTOM)
  }, [hasRows])
  useLayoutEffect(() => {
    if (atBottom) setUnseen(0)
  }, [atBottom])
  const arrived = useRef(step)
  useLayoutEffect(() => {
    if (arrived.current === step) return
    arrived.current = step
    if (!atBottom && step.own > 0) toBottom()
  }, [step, atBottom, toBottom])
  // Counted while drawing: an effect would have the whole screen drawn a second time for each message.
  const [counted, setCounted] = useState(step)
  if (counted !== step) {
    setCounted(step)
    if (!atBottom && step.incoming > 0) setUnseen(unseen + step.incoming)
  }

  const onDistance = useCallback((distance: number) => {
    setPlace((old) => {
      const isAtBottom = distance < BOTTOM_PX
      const isDownShown = scrollDownVisible(distance, old.showDown)
      const same = old.atBottom === isAtBottom && old.showDown === isDownShown
      return same ? old : { atBottom: isAtBottom, showDown: isDownShown }
    })
  }, [])

  const jumpTo = useCallback(
    (id: number) => {
      const row = data.find((message) => message.id === id)
      if (!row) return false
      void listRef.current?.toRow(memory.keyer.keyOf(row))
      setJump({ id, at: monotonicNow() })
      return true
    },
    [data, memory],
  )
  const highlightOf = useCallback((id: number) => (id === jump.id ? jump.at : 0), [jump])

  return {
    listRef,
    data,
    leaving: step.leaving,
    // Rows that a jump brings into sight get their heights on the way: none may glide then.
    settled: memory.settled && !isJumping,
    keyOf: memory.keyer.keyOf,
    onDistance,
    atBottom,
    showDown,
    unseen,
    toBottom,
    jumpTo,
    highlightOf,
    ...selection,
  }
}
