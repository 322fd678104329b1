import type { Channel, Server } from '@/core/protocol'
import { emit } from '@/core/socket'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { foreground } from '@/platform/foreground'
import {
  isMuted,
  newestRealId,
  patchChannel,
  patchServer,
  recountServer,
  serverOfChannel,
} from './channelRules'
import { channelsData } from './channelsData'
import { refreshSummaries } from './serverSummaries'

const TELL_AGAIN_MS = 1000
const MOST_UNREAD = 100
const MOST_MENTIONS = 100
/** Of a server that was not opened. */
const MOST_ROW_MENTIONS = 999

const { getState: get, setState: set } = channelsData

/** The channel on screen, when it shows its messages and not its voices. */
let textChannelId: number | null = null
/** By channel: up to where the service knows that the user has read. */
const toldRead = new Map<number, number>()
/** By channel: what the user has read since, told together in a moment. */
const untold = new Map<number, { messageId: number; timer: ReturnType<typeof setTimeout> }>()

export function setTextChannel(channelId: number | null): void {
  textChannelId = channelId
}

export function openTextChannel(): number | null {
  return textChannelId
}

/** The user is looking at the channel's messages. */
export function isReading(channelId: number): boolean {
  return textChannelId === channelId && foreground.isActive()
}

export function readChannel(channelId: number): void {
  if (!isReading(channelId)) return
  patchCounted(serverOfChannel(get().details, channelId), channelId, { unreadCount: 0, mentionCount: 0 })
  const messageId = newestRealId(get().messages[channelId])
  if (messageId <= (toldRead.get(channelId) ?? 0)) return
  const waiting = untold.get(channelId)
  if (waiting) waiting.messageId = messageId
  else if (toldRead.has(channelId)) untold.set(channelId, { messageId, timer: tellSoon(channelId) })
  else tellRead(channelId, messageId)
}

function tellSoon(channelId: number) {
  return setTimeout(() => {
    const messageId = untold.get(channelId)?.messageId ?? 0
    untold.delete(channelId)
    tellRead(channelId, messageId)
  }, TELL_AGAIN_MS)
}

function tellRead(channelId: number, messageId: number): void {
  if (messageId <= (toldRead.get(channelId) ?? 0)) return
  if (emit('channel:read', { channelId, messageId })) noteRead(channelId, messageId)
}

/** The service knows this by itself: the user wrote the message, or read it on another device. */
export function noteRead(channelId: number, messageId: number): void {
  if (messageId > (toldRead.get(channelId) ?? 0)) toldRead.set(channelId, messageId)
}

export function forgetReading(channelIds: Iterable<number>): void {
  for (const channelId of channelIds) {
    if (channelId === textChannelId) textChannelId = null
    clearTimeout(untold.get(channelId)?.timer)
    untold.delete(channelId)
    toldRead.delete(channelId)
  }
}

export function resetReading(): void {
  forgetReading([...untold.keys(), ...toldRead.keys()])
  textChannelId = null
}

/** Changes a channel of an opened server and counts the server again. */
function patchCounted(
  serverId: number | null,
  channelId: number,
  patch: Partial<Channel> | ((channel: Channel) => Partial<Channel>),
): void {
  if (!serverId) return
  const before = get()
  const details = patchChannel(before.details, serverId, channelId, patch)
  if (details !== before.details) set({ details, servers: recountServer(before.servers, details, serverId) })
}

const serverRow = (serverId: number) => get().servers.find(({ id }) => id === serverId)

function patchRow(serverId: number, patch: (row: Server) => Partial<Server>): void {
  const row = serverRow(serverId)
  if (row) set(({ servers }) => ({ servers: patchServer(servers, serverId, patch(row)) }))
}

/** Read on another device, or written there. */
export function onChannelRead({ serverId, channelId, messageId }: EventPayload<'channel:read'>): void {
  noteRead(channelId, messageId)
  const opened = get().details[serverId] ? serverId : serverOfChannel(get().details, channelId)
  if (opened) return patchCounted(opened, channelId, { unreadCount: 0, mentionCount: 0 })
  const row = serverRow(serverId)
  if (row?.unreadCount || row?.mentionCount) refreshSummaries()
}

const isOwn = (event: { senderId: number }) => event.senderId === useChat.getState().user?.id

export function countActivity(event: EventPayload<'channel:activity'>): void {
  const { serverId, channelId } = event
  if (!serverId || !channelId) return
  if (isOwn(event)) return onChannelRead(event)
  if (isReading(channelId)) return
  const step = Math.min(MOST_UNREAD, Math.max(1, Number(event.count) || 1))
  if (get().details[serverId]) {
    patchCounted(serverId, channelId, ({ unreadCount }) => ({
      unreadCount: Math.min(MOST_UNREAD, unreadCount + step),
    }))
  } else if (!isMuted(serverRow(serverId)?.mutedChannels[channelId])) {
    patchRow(serverId, ({ unreadCount }) => ({ unreadCount: unreadCount + step }))
  }
}

export function onMention(event: EventPayload<'mention:new'>): void {
  const { serverId, channelId } = event
  if (!serverId || !channelId || isOwn(event) || isReading(channelId)) return
  const isOpened = get().details[serverId]?.channels.some(({ id }) => id === channelId)
  if (isOpened) {
    patchCounted(serverId, channelId, ({ mentionCount }) => ({
      mentionCount: Math.min(MOST_MENTIONS, mentionCount + 1),
    }))
  } else {
    patchRow(serverId, ({ mentionCount }) => ({
      mentionCount: Math.min(MOST_ROW_MENTIONS, mentionCount + 1),
    }))
  }
}
