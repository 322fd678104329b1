import { useMemo, useState } from 'react'
import { useChat } from '@/messaging/chats/chatStore'
import { indexOfMessage, isCleared } from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'
import { useLatest } from '@/ui/useLatest'

interface Held {
  kind: 'reply' | 'edit'
  message: Message
}

/** What the composer writes to: one message, answered or edited. */
export interface WritingTarget {
  replyTo: Message | null
  editing: Message | null
  reply: (message: Message) => void
  edit: (message: Message) => void
  drop: () => void
  /** Gives the id of the message being answered, for what answers it in the composer's place. */
  takeReply: () => number | null
}

/** The highest message id that clearing the history took away, 0 for none. */
export const useClearedMark = (id: number): number => useChat((state) => state.cleared[id] ?? 0)

/** The message as it is by now; it may have been edited or deleted since it was given. */
function useMessageNow(id: number, given: Message | undefined): Message | undefined {
  return useChat(({ messages }) => {
    const list = messages[id]
    return (given && list?.[indexOfMessage(list, given.id)]) ?? given
  })
}

export function useWritingTarget(id: number): WritingTarget {
  const [held, setHeld] = useState<Held | null>(null)
  const mark = useClearedMark(id)
  const message = useMessageNow(id, held?.message)
  // The change of a deleted message would be lost, and with it what the user typed; an answer would quote nothing.
  const isThere = message && !message.isDeleted && !isCleared(message, mark)
  const kind = isThere ? held?.kind : null
  const [acts] = useState(() => ({
    reply: (message: Message) => setHeld({ kind: 'reply', message }),
    edit: (message: Message) => setHeld({ kind: 'edit', message }),
    drop: () => setHeld(null),
  }))
  const takeReply = useLatest(() => {
    if (kind !== 'reply' || !message) return null
    acts.drop()
    return message.id
  })
  return useMemo(
    () => ({
      replyTo: (kind === 'reply' && message) || null,
      editing: (kind === 'edit' && message) || null,
      ...acts,
      takeReply,
    }),
    [kind, message, acts, takeReply],
  )
}
