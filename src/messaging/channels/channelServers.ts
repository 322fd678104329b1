import { useCall } from '@/calls/callStore'
import { keepSame, without } from '@/core/keepSame'
import type { Server, ServerDetail } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { emit, getSocket, type SocketHandlers } from '@/core/service/socket'
import { sessionGuard } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { answerOrder } from '@/messaging/answerOrder'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { isPassing, RETRY_MS } from '@/messaging/passingFailure'
import { tellFailure } from '@/ui/toast/tellFailure'
import { toast } from '@/ui/toast/toast'
import type { ChannelHistory } from './channelHistory'
import type { ChannelReading } from './channelReading'
import { changedDelay, patchServer, planServerChange, recountServer, rejoinedServers } from './channelRules'
import type { ChannelsCore } from './channelsCore'
import type { ServerActions } from './channelsState'
import type { ServersChange, ServersNews } from './serverChanges'
import { readServerDetail, readServers } from './serverRecords'
import { recountOpened, type ServerSummaries } from './serverSummaries'

const LEAVE_ECHO_MS = 15_000

type Timer = ReturnType<typeof setTimeout>

export type ChannelServers = ReturnType<typeof createServers>

/** The user's servers: the list, the opened ones, and losing them. */
export function createServers(
  core: ChannelsCore,
  { refreshSummaries }: ServerSummaries,
  reading: ChannelReading,
  history: ChannelHistory,
) {
  const { get, set } = core
  /** By server: how many screens on display show it. */
  const watchers = new Map<number, number>()
  /** Rises with every removal, over all sessions. */
  let removals = 0
  /** By server: the removal that took it away. */
  const removalSeq = new Map<number, number>()
  /** Servers being left, each until the service has told of it or the time for that is over. */
  const leaving = new Map<number, Timer | null>()
  /** By server: what changed there since the last reload. */
  const changes = new Map<number, { kinds: Set<string>; timer: Timer }>()
  /** Servers, and the list of them, that were asked for and have not come in this session. */
  const missing = new Set<number>()
  const retries = new Map<number, Timer>()
  let isListMissing = false
  const listOrder = answerOrder()
  const detailOrder = answerOrder<number>()

  /** Members again: `start` is the removal before which the service was asked. */
  function unmarkListed(serverIds: number[], start: number): void {
    unmark(rejoinedServers(get().removed, removalSeq, serverIds, start))
  }

  function unmark(serverIds: Iterable<number>): void {
    for (const id of serverIds) removalSeq.delete(id)
    set({ removed: without(get().removed, serverIds) })
  }

  const loadServers: ServerActions['loadServers'] = async () => {
    isListMissing ||= !get().serversLoaded
    set({ loadingServers: true })
    const isCurrent = sessionGuard()
    const isNewest = listOrder()
    const start = removals
    const { answer, news } = await core.withNews(api.myServers().then(readServers, () => null))
    if (!isCurrent()) return
    if (answer && isNewest()) takeList(answer, news, start)
    set({ serversLoaded: true, serversFailed: answer === null, loadingServers: false })
  }

  function takeList(rows: Server[], news: ServersNews, start: number): void {
    isListMissing = false
    const { servers, details } = get()
    const listed = news.addTo({ servers: rows, details }).servers
    const ids = listed.map(({ id }) => id)
    unmarkListed(ids, start)
    set({ servers: keepSame(servers, recountOpened(listed, details)) })
    if (ids.some((id) => news.written.has(id) && !(id in details))) refreshSummaries()
  }

  const loadServer: ServerActions['loadServer'] = async (serverId, { quiet = false } = {}) => {
    const isNewest = detailOrder(serverId)
    const start = removals
    if (!(serverId in get().details)) missing.add(serverId)
    try {
      const { answer, news } = await core.withNews(api.server(serverId).then(readServerDetail))
      if (!answer) return null
      return isNewest() ? takeDetail(answer, news, start) : (get().details[serverId] ?? null)
    } catch (failure) {
      if (isRemoval(serverId, failure)) {
        serverRemoved({ serverId, reason: 'kicked' })
        return null
      }
      if (isPassing(failure)) tryAgain(serverId)
      if (!quiet && !(serverId in get().removed)) tellFailure(failure, t('srv.loadServerFailed'))
      return null
    }
  }

  /** For the screen that waits for it. Without a connection the next one brings the server. */
  function tryAgain(serverId: number): void {
    clearTimeout(retries.get(serverId))
    const load = () => {
      retries.delete(serverId)
      const isAwaited = missing.has(serverId) && watchers.has(serverId)
      if (isAwaited && getSocket()?.connected) void loadServer(serverId, { quiet: true })
    }
    retries.set(serverId, setTimeout(load, RETRY_MS))
  }

  function takeDetail(reply: ServerDetail, news: ServersNews, start: number): ServerDetail | null {
    const { id } = reply
    const { servers, details: held } = get()
    const channels = reply.channels.map((channel) =>
      reading.isReading(channel.id) ? { ...channel, unreadCount: 0 } : channel,
    )
    const known = news.addTo({ servers, details: { ...held, [id]: { ...reply, channels } } }).details[id]
    // Left or lost meanwhile.
    if (!known) return null
    missing.delete(id)
    unmarkListed([id], start)
    const detail = keepSame(held[id], known)
    const details = held[id] === detail ? held : { ...held, [id]: detail }
    const { mutedUntil } = detail
    set({ details, servers: recountServer(patchServer(servers, id, { mutedUntil }), details, id) })
    emit('channel:voice:queryServer', { serverId: id })
    if (news.written.has(id)) reloadSoon(id, 'channels')
    return detail
  }

  /** The service itself says that the user is no longer in a server that they were using. */
  function isRemoval(serverId: number, failure: unknown): boolean {
    if (!(failure instanceof ApiError) || failure.message === `HTTP ${failure.status}`) return false
    const isGone = failure.status === 404 || (failure.status === 403 && !failure.code)
    return isGone && !leaving.has(serverId) && (watchers.has(serverId) || serverId in get().details)
  }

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
    if (!isOwnLeave) removalSeq.set(serverId, ++removals)

    const state = get()
    const channelIds = state.details[serverId]?.channels.map(({ id }) => id) ?? []
    missing.delete(serverId)
    reading.forgetReading(channelIds)
    history.forgetLoads(channelIds)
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
      leaving.delete(serverId)
      throw failure
    }
    // The event may have come before the answer.
    if (leaving.has(serverId))
      leaving.set(
        serverId,
        setTimeout(() => leaving.delete(serverId), LEAVE_ECHO_MS),
      )
    set(core.changedServers(withoutServer(serverId)))
  }

  function serverChanged({ serverId, what }: EventPayload<'server:changed'>): void {
    if (!serverId) return
    if (serverId in get().removed) {
      unmark([serverId])
      void loadServers()
    }
    reloadSoon(serverId, what || 'detail')
  }

  /** A server's many small changes are answered by one reload. */
  function reloadSoon(serverId: number, kind: string): void {
    const change = changes.get(serverId) ?? {
      kinds: new Set<string>(),
      timer: setTimeout(() => void reloadChanged(serverId), changedDelay()),
    }
    change.kinds.add(kind)
    changes.set(serverId, change)
  }

  async function reloadChanged(serverId: number): Promise<void> {
    const kinds = changes.get(serverId)?.kinds ?? new Set()
    changes.delete(serverId)
    const plan = planServerChange(kinds, serverId in get().details)
    if (plan.list) void loadServers()
    if (plan.summaries) refreshSummaries()
    if (!plan.detail) return
    const detail = await loadServer(serverId, { quiet: true })
    const { activeChannelId } = get()
    const isOpen = detail?.channels.some(({ id }) => id === activeChannelId)
    if (plan.rejoin && isOpen && activeChannelId) emit('channel:join', activeChannelId)
  }

  const handlers: SocketHandlers = { 'server:removed': serverRemoved, 'server:changed': serverChanged }

  return {
    actions: { loadServers, loadServer, watchServer, leaveServer },
    handlers,
    unmark,

    /** The first connection of a session only makes up for what failed before it. */
    catchUp(isFirst: boolean): void {
      const { serversLoaded, loadingServers, details, pastDetails } = get()
      const unwatched = Object.keys(details)
        .map(Number)
        .filter((id) => !watchers.has(id))
      if (!isFirst) {
        set({ details: without(details, unwatched), pastDetails: { ...pastDetails, ...details } })
      }
      for (const serverId of watchers.keys()) {
        if (!isFirst || missing.has(serverId)) void loadServer(serverId, { quiet: true })
        else if (serverId in details) emit('channel:voice:queryServer', { serverId })
      }
      if ((serversLoaded || loadingServers) && (!isFirst || isListMissing)) void loadServers()
    },

    forget(): void {
      for (const { timer } of changes.values()) clearTimeout(timer)
      for (const timer of leaving.values()) if (timer) clearTimeout(timer)
      for (const timer of retries.values()) clearTimeout(timer)
      changes.clear()
      retries.clear()
      leaving.clear()
      removalSeq.clear()
      missing.clear()
      isListMissing = false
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
