import type { Channel, Server } from '@/core/protocol'
import { emit, type SocketHandlers } from '@/core/service/socket'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { foreground } from '@/platform/device/foreground'
import {
  isMuted,
  newestRealId,
  patchChannel,
  patchServer,
  recountServer,
  serverOfChannel,
} from './channelRules'
import type { ChannelsCore } from './channelsCore'
import type { ChannelActions } from './channelsState'
import type { ServersChange } from './serverChanges'
import type { ServerSummaries } from './serverSummaries'

const TELL_AGAIN_MS = 1000
const MOST_UNREAD = 100
const MOST_MENTIONS = 100
/** Of a server that was not opened. */
const MOST_ROW_MENTIONS = 999
const NOTHING_NEW = { unreadCount: 0, mentionCount: 0 }

export type ChannelReading = ReturnType<typeof createReading>

/** What the user looks at, what they have read, and what waits for them. */
export function createReading(core: ChannelsCore, { refreshSummaries }: ServerSummaries) {
  const { get, set } = core
  /** The channel on screen, when it shows its messages and not its voices. */
  let textChannelId: number | null = null
  /** By channel: up to where the service knows that the user has read. */
  const toldRead = new Map<number, number>()
  /** By channel: what the user has read since, told together in a moment. */
  const untold = new Map<number, { messageId: number; timer: ReturnType<typeof setTimeout> }>()

  /** The user is looking at the channel's messages. */
  const isReading = (channelId: number) => textChannelId === channelId && foreground.isActive()

  const readChannel: ChannelActions['readChannel'] = (channelId) => {
    if (!isReading(channelId)) return
    const { details, pastDetails } = get()
    const serverId = serverOfChannel(details, channelId) ?? serverOfChannel(pastDetails, channelId)
    if (serverId) set(core.changedServers(inChannel(serverId, channelId, NOTHING_NEW)))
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
  function noteRead(channelId: number, messageId: number): void {
    if (messageId > (toldRead.get(channelId) ?? 0)) toldRead.set(channelId, messageId)
  }

  function forgetReading(channelIds: Iterable<number>): void {
    for (const channelId of channelIds) {
      if (channelId === textChannelId) textChannelId = null
      clearTimeout(untold.get(channelId)?.timer)
      untold.delete(channelId)
      toldRead.delete(channelId)
    }
  }

  /** Read on another device, or written there. */
  function channelRead({ serverId, channelId, messageId }: EventPayload<'channel:read'>): void {
    noteRead(channelId, messageId)
    const home = serverOfChannel(get().details, channelId) ?? serverId
    set(core.changedServers(inChannel(home, channelId, NOTHING_NEW)))
    if (get().details[home]) return
    const row = serverRow(serverId)
    if (row?.unreadCount || row?.mentionCount) refreshSummaries()
  }

  const serverRow = (serverId: number) => get().servers.find(({ id }) => id === serverId)

  const isOwn = (event: { senderId: number }) => event.senderId === useChat.getState().user?.id

  function countActivity(event: EventPayload<'channel:activity'>): void {
    const { serverId, channelId } = event
    if (!serverId || !channelId) return
    if (isOwn(event)) return channelRead(event)
    if (isReading(channelId)) return
    const step = Math.min(MOST_UNREAD, Math.max(1, Number(event.count) || 1))
    const isOpened = serverId in get().details
    if (!isOpened && isMuted(serverRow(serverId)?.mutedChannels[channelId])) return
    const change = isOpened
      ? inChannel(serverId, channelId, ({ unreadCount }) => ({
          unreadCount: Math.min(MOST_UNREAD, unreadCount + step),
        }))
      : inRow(serverId, ({ unreadCount }) => ({ unreadCount: unreadCount + step }))
    set(core.countedServers(serverId, change))
  }

  function countMention(event: EventPayload<'mention:new'>): void {
    const { serverId, channelId } = event
    if (!serverId || !channelId || isOwn(event) || isReading(channelId)) return
    const isOpened = get().details[serverId]?.channels.some(({ id }) => id === channelId)
    const oneMore = (most: number) => (held: { mentionCount: number }) => ({
      mentionCount: Math.min(most, held.mentionCount + 1),
    })
    const change = isOpened
      ? inChannel(serverId, channelId, oneMore(MOST_MENTIONS))
      : inRow(serverId, oneMore(MOST_ROW_MENTIONS))
    set(core.countedServers(serverId, change))
  }

  const handlers: SocketHandlers = { 'channel:read': channelRead, 'mention:new': countMention }

  return {
    actions: { readChannel },
    handlers,
    isReading,
    noteRead,
    countActivity,
    forgetReading,
    openTextChannel: () => textChannelId,
    setTextChannel(channelId: number | null): void {
      textChannelId = channelId
    },
    forget(): void {
      forgetReading([...untold.keys(), ...toldRead.keys()])
      textChannelId = null
    },
  }
}

/** Changes a channel of an opened server and counts the server again. */
function inChannel(
  serverId: number,
  channelId: number,
  patch: Partial<Channel> | ((channel: Channel) => Partial<Channel>),
): ServersChange {
  return (held) => {
    const details = patchChannel(held.details, serverId, channelId, patch)
    return { details, servers: recountServer(held.servers, details, serverId) }
  }
}

function inRow(serverId: number, patch: (row: Server) => Partial<Server>): ServersChange {
  return ({ servers }) => {
    const row = servers.find(({ id }) => id === serverId)
    return row ? { servers: patchServer(servers, serverId, patch(row)) } : {}
  }
}
