import type { Channel, Server } from '@/core/protocol'
import { emit, type SocketHandlers } from '@/core/service/socket'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { newestId } from '@/messaging/messages/messageListRules'
import { isMuted } from '@/messaging/muteRules'
import { attention } from '@/platform/device/foreground'
import { monotonicNow } from '@/platform/device/monotonic'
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

/**
 * What the user looks at, what they have read, and what waits for them.
 *
 * News and answers of the service overtake each other, and neither tells what the other one knows. So `unread` holds
 * what was heard and not read, and sets right an answer that may lack it (`settleCounts`) or may still count what was
 * read here (`isKnownSince`). What is a guess all the same is asked for again when it is quiet (`countChecks`).
 */
export function createReading(core: ChannelsCore, { refreshSoon, checks }: ServerList) {
  const { get, set, unread } = core
  /** The channel on screen, when it shows its messages and not its voices. */
  let textChannelId: number | null = null
  /** Its newest messages are on screen too, not only those of an earlier visit. */
  let isCaughtUp = false
  /** By channel: up to where the user has read, on whatever device. */
  const read = new Map<number, number>()
  /** By channel: up to where the service has shown that it knows, and when. */
  const known = new Map<number, { messageId: number; at: number }>()
  /** By channel: the marks that wait a moment for newer ones. */
  const waiting = new Map<number, ReturnType<typeof setTimeout>>()

  /** The user is looking at the channel's newest messages. */
  const isReading = (channelId: number) => textChannelId === channelId && isCaughtUp && attention.isActive()

  const readChannel: ChannelActions['readChannel'] = (channelId) => {
    if (!isReading(channelId)) return
    clearBadge(channelId)
    const isFirst = !read.has(channelId)
    if (!raise(read, channelId, newestId(get().messages[channelId]))) return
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
    unread.forget((message) => message.channelId === channelId && message.messageId <= upTo)
    set(core.changedServers(inChannel(channelId, unread.countInChannel(channelId))))
  }

  function tellRead(channelId: number): void {
    stopWaiting(channelId)
    const messageId = read.get(channelId) ?? 0
    if (messageId > knownUpTo(channelId)) emit('channel:read', { channelId, messageId })
  }

  const knownUpTo = (channelId: number) => known.get(channelId)?.messageId ?? 0

  function noteKnown(channelId: number, messageId: number): void {
    if (messageId > knownUpTo(channelId)) known.set(channelId, { messageId, at: monotonicNow() })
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
    }
  }

  /** Read on this device or another, or written there. */
  function channelRead({ serverId, channelId, messageId }: EventPayload<'channel:read'>): void {
    noteKnown(channelId, messageId)
    checks.told(serverId)
    // What was read here is off the badge already; the echo would take what came since.
    if (raise(read, channelId, messageId)) clearBadge(channelId, messageId)
    const row = serverRow(serverId)
    // Of which channel a row counts what, only the service knows.
    if (!get().details[serverId] && (row?.unreadCount || row?.mentionCount)) refreshSoon()
  }

  const serverRow = (serverId: number) => get().servers.find(({ id }) => id === serverId)

  const isOwn = (event: { senderId: number }) => event.senderId === useChat.getState().user?.id

  /**
   * Into an open channel a message comes before the news of it, and is read by then. One that was written while this
   * device joined is known by the news alone.
   */
  const isSeen = (channelId: number, messageId: number) => messageId <= (read.get(channelId) ?? 0)

  function countActivity(event: EventPayload<'channel:activity'>): void {
    const { serverId, channelId, messageId } = event
    if (!serverId || !channelId) return
    if (isOwn(event)) return channelRead(event)
    if (isSeen(channelId, messageId)) return
    checks.told(serverId)
    const step = Math.min(MOST_UNREAD, Math.max(1, Number(event.count) || 1))
    const isOpened = serverId in get().details
    if (!isOpened && isMuted(serverRow(serverId)?.mutedChannels[channelId])) return
    unread.add({ serverId, channelId, messageId, unreadCount: step, mentionCount: 0 })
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
    unread.add({ serverId, channelId, messageId, unreadCount: 0, mentionCount: 1 })
    const isOpened = get().details[serverId]?.channels.some(({ id }) => id === channelId)
    const oneMore = (most: number) => (held: { mentionCount: number }) => ({
      mentionCount: Math.min(most, held.mentionCount + 1),
    })
    const change = isOpened
      ? inChannel(channelId, oneMore(MOST_MENTIONS))
      : inRow(serverId, oneMore(MOST_ROW_MENTIONS))
    set(change(get()))
  }

  /** Of what was written while this device was away, nobody here knows what comes after the mark. */
  function readElsewhere(event: EventPayload<'channel:read'>): void {
    const { serverId, channelId, messageId } = event
    const channel = get().details[serverId]?.channels.find(({ id }) => id === channelId)
    const { unreadCount } = unread.countInChannel(channelId)
    const isGuess = !isSeen(channelId, messageId) && (channel?.unreadCount ?? 0) > unreadCount
    channelRead(event)
    if (isGuess) checks.guessed(serverId)
  }

  const handlers: SocketHandlers = { 'channel:read': readElsewhere, 'mention:new': countMention }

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

    /** The service knew then what the user has read; else it counts too much. */
    isKnownSince(channelId: number, then: number): boolean {
      const { messageId, at } = known.get(channelId) ?? { messageId: 0, at: 0 }
      return messageId >= (read.get(channelId) ?? 0) && at <= then
    },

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

    /** Who writes has read what stands before it; the service knows that by itself. */
    noteWritten(channelId: number, messageId: number): void {
      const { details, pastDetails } = get()
      const serverId = serverOfChannel({ ...pastDetails, ...details }, channelId)
      if (serverId) channelRead({ serverId, channelId, messageId })
    },

    forget(): void {
      forgetReading([...read.keys(), ...known.keys()])
      unread.forget(() => true)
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
