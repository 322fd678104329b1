import { useCallback, useEffect, useRef, useState } from 'react'
import { JUMP_SETTLE_MS } from '@/chat/chatMotionRules'
import { monotonicNow } from '@/platform/device/monotonic'
import { useSettled } from '@/ui/useSettled'
import { createListMemory } from './listMemory'
import { markFresh } from './messageKeys'
import type { MessageListInput, MessageListState } from './messageListTypes'
import { useListPlace } from './useListPlace'
import { useRowSelection } from './useRowSelection'

const SETTLE_MS = 600

/** The state behind a conversation's list, made once for each. */
export function useMessageList({ messages, myId }: MessageListInput): MessageListState {
  const [memory] = useState(createListMemory)
  const [jump, setJump] = useState({ id: 0, at: 0 })
  const isJumping = useSettled(jump.at, JUMP_SETTLE_MS) !== jump.at

  const step = memory.step(messages, myId)
  const { data } = step
  const hasRows = data.length > 0
  const { toRow, ...place } = useListPlace(step)
  const selection = useRowSelection(data)

  // The cells read these marks as they are made, which happens before any effect.
  const marked = useRef<typeof step | null>(null)
  if (marked.current !== step) {
    marked.current = step
    if (place.atBottom && step.fresh.length) markFresh(step.fresh.map(memory.keyer.keyOf), 'slide')
  }

  useEffect(() => {
    if (!hasRows || memory.settled) return
    const timer = setTimeout(() => {
      memory.settled = true
    }, SETTLE_MS)
    return () => clearTimeout(timer)
  }, [hasRows, memory])

  const jumpTo = useCallback(
    (id: number) => {
      const row = data.find((message) => message.id === id)
      if (!row) return false
      toRow(memory.keyer.keyOf(row))
      setJump({ id, at: monotonicNow() })
      return true
    },
    [data, memory, toRow],
  )
  const highlightOf = useCallback((id: number) => (id === jump.id ? jump.at : 0), [jump])

  return {
    ...place,
    data,
    leaving: step.leaving,
    // Rows that a jump brings into sight get their heights on the way: none may glide then.
    settled: memory.settled && !isJumping,
    keyOf: memory.keyer.keyOf,
    jumpTo,
    highlightOf,
    ...selection,
  }
}
