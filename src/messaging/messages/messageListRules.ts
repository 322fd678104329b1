import { keepSame } from '@/core/keepSame'
import type { ReplyPreview } from '@/core/protocol'
import { ApiError } from '@/core/service/apiError'
import { newerSeen } from '@/i18n/format'
import type { Conversation, GoneMark, Message } from './records'
import { isVoiceNote } from './voiceWave'

/**
 * A message list holds the confirmed messages in rising `id`, no id twice, then the local bubbles in the
 * order they were added. Every rule relies on that and keeps it.
 */
type Messages = Message[]

export const isPendingMessage = (message: Message): boolean =>
  message.tempId !== undefined && (!(message.id > 0) || message.sending === true || message.failed === true)

/** How many confirmed messages stand before the pending bubbles. */
function confirmedCount(list: Messages): number {
  let count = list.length
  for (let last = list[count - 1]; last && isPendingMessage(last); last = list[count - 1]) count -= 1
  return count
}

/** The first index from `low` to `high` that passes; every one after it must pass too. */
function firstIndex(low: number, high: number, passes: (index: number) => boolean): number {
  while (low < high) {
    const middle = (low + high) >> 1
    if (passes(middle)) high = middle
    else low = middle + 1
  }
  return low
}

/** Where the id belongs among the first `count` messages. What arrives is nearly always the newest. */
function placeOf(list: Messages, id: number, count: number): number {
  const idAt = (index: number) => list[index]?.id ?? 0
  return count === 0 || idAt(count - 1) < id ? count : firstIndex(0, count, (index) => idAt(index) >= id)
}

/** Where the confirmed message with this id stands, or -1. */
export function indexOfMessage(list: Messages, id: number): number {
  const count = confirmedCount(list)
  const index = placeOf(list, id, count)
  return index < count && list[index]?.id === id ? index : -1
}

/** The highest id that the service gave; 0 when there is none. */
export function newestId(list: Messages | undefined): number {
  if (!list) return 0
  const newest = list[confirmedCount(list) - 1]
  return newest && newest.id > 0 ? newest.id : 0
}

export function oldestId(list: Messages | undefined): number {
  return list?.find((message) => message.id > 0 && !isPendingMessage(message))?.id ?? 0
}

/** Confirmed messages in rising id; of two with the same id the later one. */
function inOrder(messages: Messages): Message[] {
  const confirmed = messages.filter((message) => !isPendingMessage(message))
  if (confirmed.every((message, i) => i === 0 || (confirmed[i - 1]?.id ?? 0) < message.id)) return confirmed
  return interleaved([], confirmed)
}

function interleaved(held: Messages, arriving: Messages): Message[] {
  if (held.length === 0 && arriving.length === 1) return arriving
  const byId = new Map(held.map((message) => [message.id, message]))
  for (const message of arriving) byId.set(message.id, renewed(byId.get(message.id), message))
  return [...byId.values()].sort((a, b) => a.id - b.id)
}

/** The newer copy, unless it says the same. It never loses a client id. */
function renewed(held: Message | undefined, message: Message): Message {
  if (!held) return message
  return keepSame(
    held,
    held.clientId && !message.clientId ? { ...message, clientId: held.clientId } : message,
  )
}

/**
 * Brings `incoming` into the list: by id the newer copy wins, and a bubble goes once its message is here.
 * Held messages below `dropBelow` are given up. A new message costs no more than copying the list once.
 */
export function mergeMessages(
  current: Messages,
  incoming: Messages,
  { dropBelow = 0 }: { dropBelow?: number } = {},
): Message[] {
  const arriving = inOrder(incoming)
  const start = dropBelow ? placeOf(current, dropBelow, confirmedCount(current)) : 0
  const held = withoutArrived(start > 0 ? current.slice(start) : current, arriving)
  const first = arriving[0]
  const last = arriving[arriving.length - 1]
  if (!first || !last) return held

  const count = confirmedCount(held)
  const from = placeOf(held, first.id, count)
  const to = placeOf(held, last.id + 1, count)
  return held.toSpliced(from, to - from, ...interleaved(held.slice(from, to), arriving))
}

function withoutArrived(list: Messages, arriving: Messages): Messages {
  const count = confirmedCount(list)
  if (count === list.length) return list
  const arrived = new Set(arriving.map((message) => message.clientId))
  const waiting = list.slice(count).filter(({ clientId }) => !clientId || !arrived.has(clientId))
  return waiting.length === list.length - count ? list : [...list.slice(0, count), ...waiting]
}

/**
 * Joins the newest page to what is held. When a full page is newer than all that is held without a hole,
 * messages between may be missing: the older ones go, so that the list has no hole either.
 */
export function joinLatestPage(
  cached: Messages,
  page: Messages,
  pageSize: number,
  wholeUpTo = newestId(cached),
): { list: Message[]; gap: boolean } {
  const oldest = oldestId(page)
  const gap = page.length >= pageSize && wholeUpTo > 0 && oldest > 0 && wholeUpTo < oldest
  return { list: mergeMessages(cached, page, gap ? { dropBelow: oldest } : {}), gap }
}

export function hasOlderAfterLatest(
  pageLength: number,
  pageSize: number,
  gap: boolean,
  previous?: boolean,
): boolean {
  if (gap) return true
  if (pageLength < pageSize) return false
  return previous ?? true
}

/**
 * One message more. Where older ones are still to be loaded, one from before the first that is held would leave
 * a hole; it comes with its page.
 */
export function withMessage(list: Messages, message: Message, hasOlder = false): Message[] {
  const isBeyond = hasOlder && message.id < oldestId(list)
  return isBeyond ? withoutArrived(list, [message]) : mergeMessages(list, [message])
}

/** The bubble makes room for the message that the service stored for it. */
export function confirmSent(
  list: Messages,
  tempId: string | null | undefined,
  message: Message,
  clientId?: string | null,
  hasOlder = false,
): Message[] {
  const id = clientId || message.clientId
  const rest = withoutBubble(list, tempId, id)
  const sent = id ? { ...message, clientId: id, sending: false, failed: false } : message
  return withMessage(rest, sent, hasOlder)
}

export function withoutBubble(
  list: Messages,
  tempId: string | null | undefined,
  clientId: string | null | undefined,
): Messages {
  const isBubble = (message: Message) =>
    (!!tempId && message.tempId === tempId) ||
    (!!clientId && message.clientId === clientId && isPendingMessage(message))
  // Bubbles stand at the end; the messages before them need no look.
  const count = confirmedCount(list)
  const bubbles = list.slice(count)
  return bubbles.some(isBubble)
    ? list.slice(0, count).concat(bubbles.filter((bubble) => !isBubble(bubble)))
    : list
}

/** The quoted message as far as its preview tells. */
export function replyPreviewMessage(preview: ReplyPreview | null | undefined): Message | null {
  if (!preview?.id) return null
  const isDeleted = Boolean(preview.isDeleted)
  const hasFile = !isDeleted && preview.type !== 'text' && preview.type !== 'system'
  return {
    id: preview.id,
    senderId: 0,
    senderUsername: '',
    senderName: preview.senderName || '',
    senderAvatar: null,
    content: isDeleted ? '' : preview.content || '',
    type: preview.type,
    fileUrl: null,
    // The preview of a file carries its name as the content.
    fileName: hasFile ? (preview.content ?? null) : null,
    fileSize: null,
    replyTo: null,
    replyPreview: null,
    forwardedFromName: null,
    albumId: null,
    isDeleted,
    isEdited: false,
    isSeen: false,
    listened: false,
    meta: null,
    createdAt: '',
  }
}

/** The row as the list shows it: with what waits to be sent over an older last message. */
export function shownRow(row: Conversation): Conversation {
  const { unsent, lastMessageTime } = row
  return unsent && unsent.lastMessageTime >= (lastMessageTime ?? '') ? { ...row, ...unsent } : row
}

const rowTime = (row: Conversation) => shownRow(row).lastMessageTime || row.createdAt || ''

/** Times are compared as text. */
function standsBefore(a: Conversation, b: Conversation): boolean {
  if (Boolean(a.isPinned) !== Boolean(b.isPinned)) return Boolean(a.isPinned)
  return rowTime(a) > rowTime(b)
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

let tempIds = 0
let tempNumbers = 0

export function makeTempId(now = Date.now()): string {
  tempIds += 1
  return `m-${now.toString(36)}-${tempIds}`
}

export function nextTempNumber(): number {
  tempNumbers += 1
  return -tempNumbers
}

export function newClientId(random: () => number = Math.random, now = Date.now()): string {
  const word = () =>
    Math.floor(random() * 2 ** 32)
      .toString(16)
      .padStart(8, '0')
  return `c${now.toString(36)}${(word() + word() + word()).slice(0, 20)}`.slice(0, 40)
}

export const nowUtcString = (now = Date.now()): string =>
  new Date(now).toISOString().slice(0, 19).replace('T', ' ')

const isCleared = (message: Message, mark: number) => message.id > 0 && message.id <= mark

/** A quote of a cleared message shows as one of a deleted message. */
export function quoteAfterClear(message: Message, mark: number | undefined): Message {
  const id = message.replyTo
  if (!mark || !id || id < 0 || id > mark) return message
  const quote = message.replyPreview
  if (quote?.id === id && quote.isDeleted && quote.type === 'text' && quote.content === '') return message
  const senderName = quote?.senderName || ''
  return { ...message, replyPreview: { id, senderName, type: 'text', content: '', isDeleted: true } }
}

export function dropCleared(list: Message[], mark: number | undefined): Message[] {
  if (!mark) return list
  const kept = list
    .filter((message) => !isCleared(message, mark))
    .map((message) => quoteAfterClear(message, mark))
  return kept.length === list.length && kept.every((message, i) => message === list[i]) ? list : kept
}

/** Of the bubbles only those that are still to be sent outlive a clear. */
export function keepAfterClear(list: Messages, mark: number, waitingTempIds: ReadonlySet<string>): Message[] {
  return list
    .filter((message) =>
      isPendingMessage(message) ? waitingTempIds.has(message.tempId ?? '') : message.id > mark,
    )
    .map((message) => quoteAfterClear(message, mark))
}

type RowPreview = Pick<
  Conversation,
  'lastMessage' | 'lastMessageType' | 'lastMessageTime' | 'lastSenderName' | 'lastSenderId' | 'lastMessageId'
>

export const rowPreviewOf = (message: Message): Omit<RowPreview, 'lastMessageId'> => ({
  lastMessage: message.content,
  lastMessageType: isVoiceNote(message) ? 'voice' : message.type,
  lastMessageTime: message.createdAt,
  lastSenderName: message.senderName,
  lastSenderId: message.senderId,
})

const NO_PREVIEW = { lastMessage: null, lastMessageType: null, lastSenderName: null, lastSenderId: null }

/** The newest confirmed message that still says something. */
export const newestShown = (list: Messages | undefined): Message | undefined =>
  list?.findLast((message) => !isPendingMessage(message) && !message.isDeleted)

export function previewAfterClear(list: Messages, fallbackTime: string | null): RowPreview {
  const shown = newestShown(list)
  if (!shown) return { ...NO_PREVIEW, lastMessageTime: fallbackTime, lastMessageId: null }
  return { ...rowPreviewOf(shown), lastMessageId: shown.id }
}

export function rowAfterClear(
  row: Conversation,
  kept: Messages,
  myId: number | undefined,
  reading: boolean,
): Conversation {
  const isUnread = (message: Message) =>
    !isPendingMessage(message) && message.senderId !== myId && message.type !== 'system' && !message.isDeleted
  return {
    ...row,
    ...previewAfterClear(kept, row.lastMessageTime),
    unreadCount: reading ? 0 : kept.filter(isUnread).length,
    manualUnread: false,
  }
}

/** The service may still preview what was cleared here. */
export function scrubClearedRows(
  rows: Conversation[],
  cleared: Readonly<Record<number, number>>,
): Conversation[] {
  return mapChanged(rows, (row) => {
    const mark = cleared[row.id]
    return mark && row.lastMessageId && row.lastMessageId <= mark
      ? rowAfterClear(row, [], undefined, true)
      : row
  })
}

/** A list asked for before a conversation was dropped must not bring it back. */
export function withoutGoneSince(
  rows: Conversation[],
  gone: Readonly<Record<number, GoneMark>>,
  since: number,
): Conversation[] {
  const kept = rows.filter((row) => !((gone[row.id]?.at ?? -Infinity) > since))
  return kept.length === rows.length ? rows : kept
}

/** The service does not know the route at all; it would name its own reason otherwise. */
export const isMissingRoute = (error: unknown): boolean =>
  error instanceof ApiError && error.status === 404 && error.message === 'HTTP 404'

/** When the person went offline, as far as the event tells; null: nothing to note. */
export function offlineSeenAt(
  isOnline: boolean,
  lastSeen: string | null | undefined,
  wasOnline: boolean,
  now = Date.now(),
): string | null {
  if (isOnline) return null
  return lastSeen || (wasOnline ? new Date(now).toISOString() : null)
}

export function withLastSeen(rows: Conversation[], seenAt: Readonly<Record<number, string>>): Conversation[] {
  return mapChanged(rows, (row) => {
    const other = row.otherUser
    const learned = other ? seenAt[other.id] : undefined
    if (!other || !learned) return row
    const lastSeen = newerSeen(other.lastSeen, learned) ?? null
    return lastSeen === other.lastSeen ? row : { ...row, otherUser: { ...other, lastSeen } }
  })
}

/** Keeps the very same list when no item changed. */
export function mapChanged<T>(list: T[], change: (item: T) => T): T[] {
  let next: T[] | null = null
  list.forEach((item, i) => {
    const changed = change(item)
    if (changed === item) return
    next ??= list.slice()
    next[i] = changed
  })
  return next ?? list
}
