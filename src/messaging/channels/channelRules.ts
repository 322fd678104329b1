import type { Channel, Server, ServerDetail } from '@/core/protocol'
import { CHANNEL_FILE_ERRORS, CHANNEL_SEND_ERRORS, codeKey } from '@/i18n/codeTexts'
import type { TextKey } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { isMuted } from '@/messaging/muteRules'

type Details = Record<number, ServerDetail>

/** Brings a server's row in line with the channels of its loaded detail. */
export function recountServer(servers: Server[], details: Details, id: number, now = Date.now()): Server[] {
  const detail = details[id]
  if (!detail) return servers
  let unreadCount = 0
  let mentionCount = 0
  for (const channel of detail.channels) {
    if (channel.type === 'voice') continue
    if (!isMuted(channel.mutedUntil, now)) unreadCount += channel.unreadCount || 0
    mentionCount += channel.mentionCount || 0
  }
  return patchServer(servers, id, { unreadCount, mentionCount })
}

/** The record itself when the patch holds nothing new. */
function patched<T extends object>(record: T, patch: Partial<T>): T {
  const isNew = (Object.keys(patch) as (keyof T)[]).some((key) => patch[key] !== record[key])
  return isNew ? { ...record, ...patch } : record
}

/** The same of the record at that place of a list. */
function patchedAt<T extends object>(list: T[], index: number, patch: Partial<T>): T[] {
  const record = list[index]
  const next = record && patched(record, patch)
  return !next || next === record ? list : list.map((other) => (other === record ? next : other))
}

export function patchServer(servers: Server[], id: number, patch: Partial<Server>): Server[] {
  return patchedAt(
    servers,
    servers.findIndex((server) => server.id === id),
    patch,
  )
}

export function patchDetail(details: Details, id: number, patch: Partial<ServerDetail>): Details {
  const detail = details[id]
  const next = detail && patched(detail, patch)
  return !next || next === detail ? details : { ...details, [id]: next }
}

export function patchChannel(
  details: Details,
  serverId: number,
  channelId: number,
  patch: Partial<Channel> | ((channel: Channel) => Partial<Channel>),
): Details {
  const channels = details[serverId]?.channels ?? []
  const index = channels.findIndex((channel) => channel.id === channelId)
  const channel = channels[index]
  if (!channel) return details
  const fields = typeof patch === 'function' ? patch(channel) : patch
  return patchDetail(details, serverId, { channels: patchedAt(channels, index, fields) })
}

export function serverOfChannel(details: Details, channelId: number): number | null {
  const holder = Object.values(details).find((detail) =>
    detail.channels.some((channel) => channel.id === channelId),
  )
  return holder?.id ?? null
}

export type Counts = Pick<Channel, 'unreadCount' | 'mentionCount'>

/**
 * The counts of an answer while which `written` came. Whether it knows of that cannot be told; the held counts
 * do, unless they are out of what is possible.
 */
export function settleCounts<Row extends Counts>(
  answered: Row,
  held: Counts | undefined,
  written: Counts,
): Row {
  const settled = (field: keyof Counts) =>
    Math.min(answered[field] + written[field], Math.max(answered[field], written[field], held?.[field] ?? 0))
  return { ...answered, unreadCount: settled('unreadCount'), mentionCount: settled('mentionCount') }
}

export function newestRealId(messages: Message[] | undefined): number {
  return messages?.findLast(({ id, sending, failed }) => id > 0 && !sending && !failed)?.id ?? 0
}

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
  const pending = current.filter((message) => message.tempId && (message.sending || message.failed))
  const held = current.filter((message) => message.id > 0 && !pending.includes(message))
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

/** Refusals over the socket that no repetition changes. */
export const CHANNEL_FINAL_REFUSALS: ReadonlySet<string> = new Set([
  'forbidden',
  'not_member',
  'empty',
  'invalid',
])

/** The same for a message sent over REST. */
export function restSendIsFinal(status: number, code: string | null): boolean {
  if (status === 403) return !code || code === 'missing_permission'
  return status === 400 || status === 404
}

export const sendRefusalKey = (code: string | null | undefined, hasFile: boolean): TextKey | null =>
  codeKey(hasFile ? CHANNEL_FILE_ERRORS : CHANNEL_SEND_ERRORS, code)

/** Spreads the reloads of a server's members over a second. */
export function changedDelay(random = Math.random()): number {
  return 300 + Math.floor(random * 1200)
}

export interface ServerChangePlan {
  list: boolean
  summaries: boolean
  detail: boolean
  /** The right to see the open channel may be new. */
  rejoin: boolean
}

export function planServerChange(kinds: ReadonlySet<string>, isLoaded: boolean): ServerChangePlan {
  const has = (...wanted: string[]) => wanted.some((kind) => kinds.has(kind))
  return {
    list: has('server', 'detail'),
    summaries: !isLoaded && has('channels'),
    detail: isLoaded && has('server', 'detail', 'channels', 'roles'),
    rejoin: isLoaded && has('roles', 'detail'),
  }
}
