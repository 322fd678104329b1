import type { Channel, Server } from '@/core/protocol'
import { emit, type SocketHandlers } from '@/core/service/socket'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { isMuted } from '@/messaging/muteRules'
import { attention } from '@/platform/device/foreground'
import { monotonicNow } from '@/platform/device/monotonic'
import { newestRealId } from './channelPageRules'
import type { ChannelsCore } from './channelsCore'
import type { ChannelActions } from './channelsState'
import { patchChannel, patchServer, recountServer, serverOfChannel } from './heldServerRules'
import type { ServersChange } from './serverChanges'
import type { ServerList } from './serverList'

const TELL_AGAIN_MS = 1000
const MOST_UNREAD = 100
const MOST_MENTIONS = 100
/** Of a server that was not opened. */
const MOST_ROW_MENTIONS = 999

export type ChannelReading = ReturnType<typeof createReading>

/** What the user looks at, what they have read, and what waits for them. */
export function createReading(core: ChannelsCore, { refreshSoon }: ServerList) {
  const { get, set, latest } = core
  /** The channel on screen, when it shows its messages and not its voices. */
  let textChannelId: number | null = null
  /** Its newest messages are on screen too, not only those of an earlier visit. */
  let isCaughtUp = false
  /** By channel: up to where the user has read, on whatever device. */
  const read = new Map<number, number>()
  /** By channel: up to where the service has shown that it knows. */
  const known = new Map<number, number>()
  /** By channel: when the service last told of a mark, by the monotonic clock. */
  const toldAt = new Map<number, number>()
  /** By channel: the marks that wait a moment for newer ones. */
  const waiting = new Map<number, ReturnType<typeof setTimeout>>()

  /** The user is looking at the channel's newest messages. */
  const isReading = (channelId: number) => textChannelId === channelId && isCaughtUp && attention.isActive()

  const readChannel: ChannelActions['readChannel'] = (channelId) => {
    if (!isReading(channelId)) return
    clearBadge(channelId)
    const isFirst = !read.has(channelId)
    if (!raise(read, channelId, newestRealId(get().messages[channelId]))) return
    if (isFirst) tellRead(channelId)
    else if (!waiting.has(channelId)) {
      waiting.set(
        channelId,
        setTimeout(() => tellRead(channelId), TELL_AGAIN_MS),
      )
    }
  }

  /** Takes away what was read, and leaves what came after it. */
  function clearBadge(channelId: number, upTo = Infinity): void {
    latest.forget((message) => message.channelId === channelId && message.messageId <= upTo)
    set(core.changedServers(inChannel(channelId, latest.countInChannel(channelId))))
  }

  function tellRead(channelId: number): void {
    stopWaiting(channelId)
    const messageId = read.get(channelId) ?? 0
    if (messageId > (known.get(channelId) ?? 0)) emit('channel:read', { channelId, messageId })
  }

  function stopWaiting(channelId: number): void {
    clearTimeout(waiting.get(channelId))
    waiting.delete(channelId)
  }

  function forgetReading(channelIds: Iterable<number>): void {
    for (const channelId of channelIds) {
      if (channelId === textChannelId) textChannelId = null
      stopWaiting(channelId)
      read.delete(channelId)
      known.delete(channelId)
      toldAt.delete(channelId)
    }
  }

  /** Read on this device or another, or written there. */
  function channelRead({ serverId, channelId, messageId }: EventPayload<'channel:read'>): void {
    raise(known, channelId, messageId)
    toldAt.set(channelId, monotonicNow())
    // What was read here is off the badge already; the echo would take what came since.
    if (raise(read, channelId, messageId)) clearBadge(channelId, messageId)
    const { details, loadServer, loadingServers } = get()
    const row = serverRow(serverId)
    const held = details[serverId]?.channels.find(({ id }) => id === channelId)
    const isTooHigh = held && held.unreadCount > latest.countInChannel(channelId).unreadCount
    // An answer was quicker than the mark and counts what had been read.
    if (isTooHigh) void loadServer(serverId, { quiet: true })
    // A list that is on its way may know no more than the row.
    else if (!details[serverId] && (loadingServers || row?.unreadCount || row?.mentionCount)) refreshSoon()
  }

  const serverRow = (serverId: number) => get().servers.find(({ id }) => id === serverId)

  const isOwn = (event: { senderId: number }) => event.senderId === useChat.getState().user?.id

  /** A message comes before the news of it; one that was written as this device joined its channel does not. */
  const isSeen = (channelId: number, messageId: number) => messageId <= (read.get(channelId) ?? 0)

  function countActivity(event: EventPayload<'channel:activity'>): void {
    const { serverId, channelId, messageId } = event
    if (!serverId || !channelId) return
    if (isOwn(event)) return channelRead(event)
    if (isSeen(channelId, messageId)) return
    const step = Math.min(MOST_UNREAD, Math.max(1, Number(event.count) || 1))
    const isOpened = serverId in get().details
    if (!isOpened && isMuted(serverRow(serverId)?.mutedChannels[channelId])) return
    latest.add({ serverId, channelId, messageId, unreadCount: step, mentionCount: 0 })
    const change = isOpened
      ? inChannel(channelId, ({ unreadCount }) => ({
          unreadCount: Math.min(MOST_UNREAD, unreadCount + step),
        }))
      : inRow(serverId, ({ unreadCount }) => ({ unreadCount: unreadCount + step }))
    set(change(get()))
  }

  function countMention(event: EventPayload<'mention:new'>): void {
    const { serverId, channelId, messageId } = event
    if (!serverId || !channelId || isOwn(event) || isSeen(channelId, messageId)) return
    latest.add({ serverId, channelId, messageId, unreadCount: 0, mentionCount: 1 })
    const isOpened = get().details[serverId]?.channels.some(({ id }) => id === channelId)
    const oneMore = (most: number) => (held: { mentionCount: number }) => ({
      mentionCount: Math.min(most, held.mentionCount + 1),
    })
    const change = isOpened
      ? inChannel(channelId, oneMore(MOST_MENTIONS))
      : inRow(serverId, oneMore(MOST_ROW_MENTIONS))
    set(change(get()))
  }

  const handlers: SocketHandlers = { 'channel:read': channelRead, 'mention:new': countMention }

  return {
    actions: { readChannel },
    handlers,
    isReading,
    countActivity,
    forgetReading,
    openTextChannel: () => textChannelId,

    setTextChannel(channelId: number | null): void {
      if (textChannelId !== null && waiting.has(textChannelId)) tellRead(textChannelId)
      textChannelId = channelId
      isCaughtUp = false
    },

    /** Whether an answer that was asked for then may be older than a mark, or newer: nobody can tell. */
    isMarkedSince: (channelId: number, askedAt: number) => (toldAt.get(channelId) ?? 0) > askedAt,

    /** The newest messages of the channel have come. */
    catchUp(channelId: number): void {
      isCaughtUp ||= channelId === textChannelId
      readChannel(channelId)
    },

    /** Messages were missed; and what was told over the last connection may not have come. */
    reconnected(): void {
      isCaughtUp = false
      for (const channelId of read.keys()) tellRead(channelId)
    },

    /** The service knows this by itself: the user wrote the message. */
    noteWritten: (channelId: number, messageId: number) => raise(known, channelId, messageId),

    forget(): void {
      forgetReading([...read.keys(), ...known.keys()])
      latest.forget(() => true)
      textChannelId = null
    },
  }
}

/** False when the mark is as high already. */
function raise(marks: Map<number, number>, channelId: number, messageId: number): boolean {
  if (!(messageId > (marks.get(channelId) ?? 0))) return false
  marks.set(channelId, messageId)
  return true
}

/** Changes a channel of an opened server and counts the server again. */
function inChannel(
  channelId: number,
  patch: Partial<Channel> | ((channel: Channel) => Partial<Channel>),
): ServersChange {
  return (held) => {
    const serverId = serverOfChannel(held.details, channelId)
    if (!serverId) return {}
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
