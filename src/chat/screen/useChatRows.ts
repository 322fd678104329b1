import { useMemo, useState } from 'react'
import { type CallPairs, pairCallEvents } from '@/chat/texts/callLines'
import { keepSame } from '@/core/keepSame'
import { useChat } from '@/messaging/chats/chatStore'
import type { Message } from '@/messaging/messages/records'
import { useHeld } from '@/ui/motion/usePresence'

const NONE: Message[] = []

/** Calls that did not change keep their record, or their rows would be drawn again with every message. */
function createCallTracker() {
  let last: CallPairs['merged'] = new Map()
  return (messages: readonly Message[]): CallPairs => {
    const { merged, skip } = pairCallEvents(messages)
    for (const [id, pair] of merged) merged.set(id, keepSame(last.get(id), pair))
    last = merged
    return { merged, skip }
  }
}

/** A conversation's messages, oldest first, as its list shows them. */
export function useChatRows(id: number, leaving: boolean) {
  const present = useChat((state) => state.messages[id] ?? NONE)
  // A screen on its way out keeps showing what it showed.
  const messages = useHeld(present, !leaving)
  const [pairCalls] = useState(createCallTracker)
  const calls = useMemo(() => pairCalls(messages), [messages, pairCalls])
  const rows = useMemo(
    () => (calls.skip.size ? messages.filter((row) => !calls.skip.has(row.id)) : messages),
    [messages, calls],
  )
  return { messages, rows, callPairs: calls.merged }
}
