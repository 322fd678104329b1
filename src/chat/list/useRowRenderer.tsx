import { type ReactElement, useCallback, useState } from 'react'
import { MessageBubble } from '@/chat/bubble/MessageBubble'
import type { MessageBubbleProps } from '@/chat/bubbleTypes'
import { serviceNow } from '@/core/serviceTime'
import { dayKey, formatDateSeparator } from '@/i18n/format'
import type { Message } from '@/messaging/messages/records'
import { useAsTimePasses } from '@/ui/useAsTimePasses'
import { MessageCell } from './MessageCell'
import type { MessageListProps, MessageListState } from './messageListTypes'
import { startsGroup } from './rowContext'

/** What a screen says of a row's bubble beyond what its list knows; null where another row draws it. */
export type BubbleOf = (row: Message) => Partial<MessageBubbleProps> | null

interface Drawn {
  dateLabel: string
  bubble: MessageBubbleProps | null
  row: ReactElement
}

/** Asked of every row for each message that comes: a comparison that builds maps took as long as drawing it. */
function isSameBubble(before: MessageBubbleProps | null, next: MessageBubbleProps | null): boolean {
  if (!before || !next) return before === next
  const names = Object.keys(next) as (keyof MessageBubbleProps)[]
  return names.length === Object.keys(before).length && names.every((name) => before[name] === next[name])
}

const startOfToday = () => new Date(serviceNow()).setHours(0, 0, 0, 0)

/**
 * Draws the rows of a conversation for `MessageList`. A row for which nothing has changed keeps its element,
 * so that React passes it over.
 */
export function useRowRenderer(
  list: MessageListState,
  myId: number | null,
  bubbleOf: BubbleOf,
): MessageListProps['renderRow'] {
  const { data, keyOf, selected, selecting, highlightOf } = list
  const today = useAsTimePasses(startOfToday)
  const [drawn] = useState(() => new WeakMap<Message, Drawn>())

  return useCallback(
    (row, index) => {
      const older = data[index + 1]
      const own = bubbleOf(row)
      const startsDay = own && (!older || dayKey(older.createdAt) !== dayKey(row.createdAt))
      const dateLabel = startsDay ? formatDateSeparator(row.createdAt, today) : ''
      const bubble = own && {
        message: row,
        myId,
        isOwn: row.senderId === myId,
        showAvatar: startsGroup(row, older),
        selecting,
        selected: selected.has(row.id),
        highlight: highlightOf(row.id),
        ...own,
      }
      const held = drawn.get(row)
      if (held?.dateLabel === dateLabel && isSameBubble(held.bubble, bubble)) return held.row
      const next = (
        <MessageCell cellKey={keyOf(row)} dateLabel={dateLabel}>
          {bubble && <MessageBubble {...bubble} />}
        </MessageCell>
      )
      drawn.set(row, { dateLabel, bubble, row: next })
      return next
    },
    [data, keyOf, selected, selecting, highlightOf, myId, bubbleOf, today, drawn],
  )
}
