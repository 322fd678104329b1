import { firstIndex } from '@/core/firstIndex'
import type { Conversation } from '@/messaging/messages/records'
import { shownRow } from './chatRowRules'

const rowTime = (row: Conversation) => shownRow(row).lastMessageTime || row.createdAt || ''

/** Times are compared as text. They count whole seconds, within which the numbers of messages tell. */
function standsBefore(a: Conversation, b: Conversation): boolean {
  if (Boolean(a.isPinned) !== Boolean(b.isPinned)) return Boolean(a.isPinned)
  const [timeA, timeB] = [rowTime(a), rowTime(b)]
  return timeA === timeB ? (a.lastMessageId ?? 0) > (b.lastMessageId ?? 0) : timeA > timeB
}

export function sortConversations(rows: Conversation[]): Conversation[] {
  return [...rows].sort((a, b) => Number(standsBefore(b, a)) - Number(standsBefore(a, b)))
}

/** Puts a changed row into a sorted list by moving it alone. Equal times keep their order. */
export function placeConversation(rows: Conversation[], from: number, row: Conversation): Conversation[] {
  const goesBefore = (index: number) => standsBefore(row, rows[index] ?? row)
  const comesAfter = (index: number) => !standsBefore(rows[index] ?? row, row)
  const above = firstIndex(0, from, goesBefore)
  const to = above < from ? above : firstIndex(from + 1, rows.length, comesAfter) - 1

  const next = rows.slice()
  if (to !== from) {
    next.splice(from, 1)
    next.splice(to, 0, row)
  } else next[from] = row
  return next
}
