import { useCall } from '@/calls/callStore'
import { inRounds } from '@/core/inRounds'
import { keepSame, without } from '@/core/keepSame'
import type { ServerDetail } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError, isPassing, RETRY_MS } from '@/core/service/apiError'
import { emit, getSocket, type SocketHandlers } from '@/core/service/socket'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { outbox } from '@/messaging/chats/outbox'
import { isForChannel } from '@/messaging/chats/outboxRules'
import type { EventPayload } from '@/messaging/eventPayload'
import { tellFailure } from '@/ui/toast/tellFailure'
import { toast } from '@/ui/toast/toast'
import type { ChannelHistory } from './channelHistory'
import type { ChannelReading } from './channelReading'
import type { ChannelsCore } from './channelsCore'
import { knownServer, type ServerActions } from './channelsState'
import { patchServer, recountServer, settleCounts } from './heldServerRules'
import { changedDelay, planServerChange } from './serverChangeRules'
import type { ServersAnswer, ServersChange } from './serverChanges'
import type { ServerList } from './serverList'
import { readServerDetail } from './serverRecords'

const LEAVE_ECHO_MS = 15_000

type Timer = ReturnType<typeof setTimeout>

/** The opened servers, and losing servers. */
export function createServers(
  core: ChannelsCore,
  { loadServers, refreshSoon, checks }: ServerList,
  reading: ChannelReading,
  history: ChannelHistory,
) {
  const { get, set, unread } = core
  /** By server: how many screens on display show it. */
  const watchers = new Map<number, number>()
  /** Servers being left, each until the service has told of it or the time for that is over. */
  const leaving = new Map<number, Timer | null>()
  /** What others change in a server. */
  const changes = inRounds(changedDelay, takeChanges)
  /** Servers that could not be loaded, though the service may give them later. */
  const missed = new Set<number>()
  let retryTimer: Timer | undefined

  const loadServer: ServerActions['loadServer'] = async (serverId, { quiet = false } = {}) => {
    missed.delete(serverId)
    try {
      const reply = await core.askServers(serverId, api.server(serverId).then(readServerDetail))
      return reply ? takeDetail(serverId, reply) : (get().details[serverId] ?? null)
    } catch (failure) {
      if (isRemoval(serverId, failure)) {
        serverRemoved({ serverId, reason: 'kicked' })
        return null
      }
      if (isPassing(failure)) {
        missed.add(serverId)
        retryTimer ??= setTimeout(loadMissed, RETRY_MS)
      }
      if (!quiet && !(serverId in get().removed)) tellFailure(failure, t('srv.loadServerFailed'))
      return null
    }
  }

  /** For screens that wait, and counts that were a guess. Without a connection the next one brings the servers. */
  function loadMissed(): void {
    retryTimer = undefined
    if (!getSocket()?.connected) return
    for (const serverId of missed) if (isOpened(serverId)) void loadServer(serverId, { quiet: true })
  }

  function takeDetail(
    serverId: number,
    { answer, askedAt, withNews }: ServersAnswer<ServerDetail | null>,
  ): ServerDetail | null {
    const { servers, details, removed } = get()
    const held = details[serverId]
    const news =
      answer && withNews({ servers, details: { ...details, [serverId]: answer } }).details[serverId]
    // Unreadable, or lost meanwhile.
    if (!news) return null
    const channels = news.channels.map((channel) => {
      if (reading.isReading(channel.id)) return { ...channel, unreadCount: 0, mentionCount: 0 }
      if (!reading.isKnownSince(channel.id, askedAt))
        return { ...channel, ...unread.countInChannel(channel.id) }
      const before = held?.channels.find(({ id }) => id === channel.id)
      return settleCounts(channel, before, unread.countInChannel(channel.id, askedAt))
    })
    checks.answered(serverId, askedAt)
    const detail = keepSame(held, { ...news, channels })
    const opened = held === detail ? details : { ...details, [serverId]: detail }
    const { mutedUntil } = detail
    set({
      details: opened,
      servers: recountServer(patchServer(servers, serverId, { mutedUntil }), opened, serverId),
      removed: without(removed, [serverId]),
    })
    emit('channel:voice:queryServer', { serverId })
    return detail
  }

  /** The service itself says that the user is no longer in a server that they were using. */
  function isRemoval(serverId: number, failure: unknown): boolean {
    if (!(failure instanceof ApiError) || failure.message === `HTTP ${failure.status}`) return false
    const isGone = failure.status === 404 || (failure.status === 403 && !failure.code)
    return isGone && !leaving.has(serverId) && isOpened(serverId)
  }

  /** Also while it is loaded for the first time. */
  const isOpened = (serverId: number) => watchers.has(serverId) || serverId in get().details

  const watchServer: ServerActions['watchServer'] = (serverId) => {
    watchers.set(serverId, (watchers.get(serverId) ?? 0) + 1)
    let isWatching = true
    return () => {
      if (!isWatching) return
      isWatching = false
      const left = (watchers.get(serverId) ?? 0) - 1
      if (left > 0) watchers.set(serverId, left)
      else watchers.delete(serverId)
    }
  }

  function serverRemoved({ serverId, reason }: EventPayload<'server:removed'>): void {
    if (!serverId) return
    const timer = leaving.get(serverId)
    const isOwnLeave = timer !== undefined
    if (timer) clearTimeout(timer)
    leaving.delete(serverId)

    const state = get()
    const channelIds = knownServer(state, serverId)?.channels.map(({ id }) => id) ?? []
    missed.delete(serverId)
    reading.forgetReading(channelIds)
    history.forgetLoads(channelIds)
    outbox.drop((entry) => isForChannel(entry) && channelIds.includes(entry.channelId))
    set({
      ...core.changedServers(withoutServer(serverId)),
      pastDetails: without(state.pastDetails, [serverId]),
      messages: without(state.messages, channelIds),
      historyLoaded: without(state.historyLoaded, channelIds),
      hasOlder: without(state.hasOlder, channelIds),
      typing: without(state.typing, channelIds),
      voice: without(state.voice, channelIds),
      activeChannelId: channelIds.includes(state.activeChannelId ?? 0) ? null : state.activeChannelId,
      removed: isOwnLeave ? state.removed : { ...state.removed, [serverId]: reason || 'kicked' },
    })
    leaveCallOf(serverId, channelIds)
    if (isOwnLeave || reason === 'left') return
    toast(t(reason === 'banned' ? 'srv.youWereBanned' : 'srv.removedFromServer'))
  }

  const leaveServer: ServerActions['leaveServer'] = async (serverId) => {
    const { user } = useChat.getState()
    if (!user) return
    leaving.set(serverId, null)
    try {
      await api.leaveServer(serverId, user.id)
    } catch (failure) {
      // Only the answer is lost when the service has told of it already.
      if (leaving.delete(serverId)) throw failure
    }
    // The event may have come before the answer.
    if (leaving.has(serverId))
      leaving.set(
        serverId,
        setTimeout(() => leaving.delete(serverId), LEAVE_ECHO_MS),
      )
    const { removed } = get()
    set({
      ...core.changedServers(withoutServer(serverId)),
      // Its screens lead home; whoever has gone on from them meanwhile stays where they are.
      removed: watchers.has(serverId) ? { ...removed, [serverId]: 'left' } : removed,
    })
  }

  const deleteServer: ServerActions['deleteServer'] = async (serverId) => {
    await api.deleteServer(serverId)
    // The service tells only the others.
    serverRemoved({ serverId, reason: 'left' })
  }

  function serverChanged({ serverId, what }: EventPayload<'server:changed'>): void {
    if (serverId) changes.note(serverId, what || 'detail')
  }

  function takeChanges(serverId: number, kinds: ReadonlySet<string>): boolean {
    const plan = planServerChange(kinds, isOpened(serverId))
    const { servers, serversLoaded } = get()
    // Only members hear of changes: a server that is not in the list was joined on another device.
    const isNew = serversLoaded && !servers.some(({ id }) => id === serverId)
    if (plan.list || isNew) void loadServers()
    else if (plan.summaries) refreshSoon()
    if (plan.detail) void reloadDetail(serverId, plan.rejoin)
    return plan.list || plan.detail
  }

  async function reloadDetail(serverId: number, rejoin: boolean): Promise<void> {
    const detail = await loadServer(serverId, { quiet: true })
    const { activeChannelId } = get()
    const isOpen = detail?.channels.some(({ id }) => id === activeChannelId)
    if (rejoin && isOpen && activeChannelId) emit('channel:join', activeChannelId)
  }

  const handlers: SocketHandlers = { 'server:removed': serverRemoved, 'server:changed': serverChanged }

  return {
    actions: { loadServers, loadServer, watchServer, leaveServer, deleteServer },
    handlers,

    /**
     * The first connection of a session makes up for what failed before it. The rest is asked for again in a quiet
     * moment: nobody told what was written between the first answers and now.
     */
    catchUp(isFirst: boolean): void {
      checks.connected()
      const { serversLoaded, serversFailed, loadingServers, details, pastDetails } = get()
      const unwatched = Object.keys(details)
        .map(Number)
        .filter((id) => !watchers.has(id))
      set({ details: without(details, unwatched), pastDetails: { ...pastDetails, ...details } })
      for (const serverId of watchers.keys()) {
        const isThere = isFirst && serverId in details && !missed.has(serverId)
        if (isThere) {
          emit('channel:voice:queryServer', { serverId })
          serverChanged({ serverId, what: 'channels' })
        } else void loadServer(serverId, { quiet: true })
      }
      if (loadingServers || (isFirst ? serversFailed : serversLoaded)) void loadServers()
      else if (serversLoaded) refreshSoon()
    },

    forget(): void {
      changes.forget()
      for (const timer of leaving.values()) if (timer) clearTimeout(timer)
      clearTimeout(retryTimer)
      retryTimer = undefined
      leaving.clear()
      missed.clear()
    },
  }
}

const withoutServer =
  (serverId: number): ServersChange =>
  ({ servers, details }) => ({
    servers: servers.filter(({ id }) => id !== serverId),
    details: without(details, [serverId]),
  })

function leaveCallOf(serverId: number, channelIds: number[]): void {
  const { call, hangUp } = useCall.getState()
  if (call?.scope !== 'channel') return
  if (call.serverId === serverId || channelIds.includes(call.id)) hangUp()
}
