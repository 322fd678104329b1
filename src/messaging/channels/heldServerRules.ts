import type { Channel, Server, ServerDetail } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { isMuted } from '@/messaging/muteRules'

type Details = Record<number, ServerDetail>

/** Brings a server's row in line with the channels of its loaded detail. */
export function recountServer(servers: Server[], details: Details, id: number, now = serviceNow()): Server[] {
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
