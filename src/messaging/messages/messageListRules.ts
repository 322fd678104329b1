import { firstIndex } from '@/core/firstIndex'
import { keepSame } from '@/core/keepSame'
import { quoteAfterClear } from './quoteRules'
import type { Message } from './records'

/**
 * A message list holds the confirmed messages in rising `id`, no id twice, then the local bubbles in the
 * order they were added. Every rule relies on that and keeps it.
 */
type Messages = Message[]

export const isPendingMessage = (message: Pick<Message, 'id' | 'tempId' | 'sending' | 'failed'>): boolean =>
  message.tempId !== undefined && (!(message.id > 0) || message.sending === true || message.failed === true)

/** How many confirmed messages stand before the pending bubbles. */
function confirmedCount(list: Messages): number {
  let count = list.length
  for (let last = list[count - 1]; last && isPendingMessage(last); last = list[count - 1]) count -= 1
  return count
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

/** The newest confirmed message that still says something. */
export const newestShown = (list: Messages | undefined): Message | undefined =>
  list?.findLast((message) => !isPendingMessage(message) && !message.isDeleted)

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

/** `mark`: the highest id that clearing the history took away, 0 for none. */
export const isCleared = ({ id }: Pick<Message, 'id'>, mark: number): boolean => id > 0 && id <= mark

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
