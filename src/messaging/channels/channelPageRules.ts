import { isPendingMessage } from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'

/** What must be known of a channel to join its latest page to what is held. */
export interface LoadJournal {
  /** Up to this message the held ones have no hole. */
  wholeUpTo: number
  /** What the socket brought while the page was on the way. */
  arrived: Map<number, Message>
}

export function newJournal(wholeUpTo = 0): LoadJournal {
  return { wholeUpTo, arrived: new Map() }
}

export interface Page {
  messages: Message[]
  /** There may be more beyond it, even if some of its messages are gone by now. */
  isFull: boolean
}

/**
 * The latest page of a channel joined to what is held and to what arrived meanwhile. A full page that does
 * not reach the held messages takes their place: between the two there may be others.
 */
export function settleLatest(
  current: Message[],
  { messages: page, isFull }: Page,
  journal: LoadJournal,
  hadOlder: boolean | undefined,
): { list: Message[]; hasOlder: boolean } {
  const pending = current.filter(isPendingMessage)
  const held = current.filter((message) => !isPendingMessage(message))
  const oldest = (isFull && page[0]?.id) || 0
  // What was sent before any page was loaded may have others between it.
  const joins = isFull && hadOlder !== undefined && journal.wholeUpTo >= oldest
  const before = joins ? held.filter(({ id }) => id < oldest) : []
  const since = [...journal.arrived.values()].filter(({ id }) => id >= oldest)
  const byId = new Map([...before, ...page, ...since].map((message) => [message.id, message]))

  const settled = [...byId.values()].sort((a, b) => a.id - b.id)
  const arrived = new Set(settled.map((message) => message.clientId))
  const isWhole = joins && !hadOlder && held.some(({ id }) => id <= oldest)
  const unsent = pending.filter((message) => !message.clientId || !arrived.has(message.clientId))
  return { list: [...settled, ...unsent], hasOlder: isFull && !isWhole }
}
