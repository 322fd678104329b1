import { parseUtc } from '@/i18n/format'
import { indexOfMessage } from '@/messaging/messages/messageListRules'
import { replyPreviewMessage } from '@/messaging/messages/quoteRules'
import type { Message } from '@/messaging/messages/records'

/** A pause longer than this within one person's messages begins a new group. */
const GROUP_PAUSE_MS = 300_000

type Row = Pick<Message, 'senderId' | 'type' | 'createdAt'>

const timeOf = (row: Row) => parseUtc(row.createdAt)?.getTime() ?? 0

/** Whether a row shows who wrote it, given the one before it. */
export function startsGroup(row: Row, older: Row | undefined): boolean {
  if (!older || older.senderId !== row.senderId || older.type === 'system') return true
  return timeOf(row) - timeOf(older) > GROUP_PAUSE_MS
}

/** One record for each preview: a new one would draw its bubble again. */
const quotes = new WeakMap<object, Message | null>()

/** The message that another one answers, as far as it is known here. */
export function repliedMessage(
  { replyTo, replyPreview }: Pick<Message, 'replyTo' | 'replyPreview'>,
  loaded: Message[],
): Message | null {
  if (!replyTo) return null
  const found = loaded[indexOfMessage(loaded, replyTo)]
  if (found || !replyPreview) return found ?? null
  const known = quotes.get(replyPreview)
  if (known !== undefined) return known
  const quote = replyPreviewMessage(replyPreview)
  quotes.set(replyPreview, quote)
  return quote
}
