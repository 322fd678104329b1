import { useCall } from '@/calls/callStore'
import { api } from '@/core/api'
import { ApiError } from '@/core/apiError'
import type { Channel, FoundServer, Mute, Server, ServerDetail } from '@/core/protocol'
import { apiErrorText } from '@/core/serverErrorText'
import { sessionGuard } from '@/core/sessionGuard'
import { emit } from '@/core/socket'
import { t } from '@/i18n/text'
import { answerOrder } from '@/messaging/answerOrder'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { keepSame, without } from '@/messaging/messages/keepSame'
import { mapChanged } from '@/messaging/messages/messageListRules'
import { toast } from '@/ui/toast'
import { forgetLoads } from './channelHistory'
import { forgetReading, isReading } from './channelReading'
import {
  changedDelay,
  patchChannel,
  patchDetail,
  patchServer,
  planServerChange,
  recountServer,
  rejoinedServers,
} from './channelRules'
import { channelsData } from './channelsData'
import type { JoinedServer, NewChannel } from './channelsState'
import { readChannel, readServer, readServerDetail, readServers } from './serverRecords'
import { recountOpened, refreshSummaries } from './serverSummaries'

const LEAVE_ECHO_MS = 15_000

type Timer = ReturnType<typeof setTimeout>

const { getState: get, setState: set } = channelsData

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
let isListMissing = false
/** Counts changed mutes: what was asked for before one is out of date. */
let muteChanges = 0
const listOrder = answerOrder()
const detailOrder = answerOrder<number>()

export function resetServers(): void {
  for (const { timer } of changes.values()) clearTimeout(timer)
  for (const timer of leaving.values()) if (timer) clearTimeout(timer)
  changes.clear()
  leaving.clear()
  removalSeq.clear()
  missing.clear()
  isListMissing = false
}

function unmark(serverIds: Set<number>): void {
  if (!serverIds.size) return
  for (const id of serverIds) removalSeq.delete(id)
  set(({ removed }) => ({ removed: without(removed, serverIds) }))
}

/** Removed while a request ran that still knows the server. */
const wentSince = (serverId: number, start: number) =>
  serverId in get().removed && (removalSeq.get(serverId) ?? 0) > start

export async function loadServers(): Promise<void> {
  isListMissing ||= !get().serversLoaded
  set({ loadingServers: true })
  const isCurrent = sessionGuard()
  const isNewest = listOrder()
  const start = removals
  const mutes = muteChanges
  const rows = await api.myServers().then(readServers, () => null)
  if (!isCurrent()) return
  if (rows && mutes !== muteChanges) return loadServers()
  if (rows && isNewest()) takeList(rows, start)
  set({ serversLoaded: true, loadingServers: false })
}

function takeList(rows: Server[], start: number): void {
  isListMissing = false
  const ids = rows.map(({ id }) => id)
  unmark(rejoinedServers(get().removed, removalSeq, ids, start))
  const listed = rows.filter(({ id }) => !wentSince(id, start))
  set(({ servers, details }) => ({ servers: keepSame(servers, recountOpened(listed, details)) }))
}

export async function loadServer(
  serverId: number,
  { quiet = false }: { quiet?: boolean } = {},
): Promise<ServerDetail | null> {
  const isCurrent = sessionGuard()
  const isNewest = detailOrder(serverId)
  const start = removals
  const mutes = muteChanges
  if (!(serverId in get().details)) missing.add(serverId)
  try {
    const detail = readServerDetail(await api.server(serverId))
    if (!isCurrent() || !detail || wentSince(serverId, start)) return null
    if (mutes !== muteChanges) return await loadServer(serverId, { quiet })
    return isNewest() ? takeDetail(detail, start) : (get().details[serverId] ?? null)
  } catch (failure) {
    if (!isCurrent()) return null
    if (isRemoval(serverId, failure)) {
      onServerRemoved({ serverId, reason: 'kicked' })
      return null
    }
    if (!quiet && !(serverId in get().removed)) toast(apiErrorText(failure, t('srv.loadServerFailed')))
    return null
  }
}

function takeDetail(reply: ServerDetail, start: number): ServerDetail {
  const { id, mutedUntil } = reply
  missing.delete(id)
  unmark(rejoinedServers(get().removed, removalSeq, [id], start))
  const channels = reply.channels.map((channel) =>
    isReading(channel.id) ? { ...channel, unreadCount: 0 } : channel,
  )
  const detail = keepSame(get().details[id], { ...reply, channels })
  set(({ servers, details: held }) => {
    const details = held[id] === detail ? held : { ...held, [id]: detail }
    return { details, servers: recountServer(patchServer(servers, id, { mutedUntil }), details, id) }
  })
  emit('channel:voice:queryServer', { serverId: id })
  return detail
}

/** The service itself says that the user is no longer in a server that they were using. */
function isRemoval(serverId: number, failure: unknown): boolean {
  if (!(failure instanceof ApiError) || failure.message === `HTTP ${failure.status}`) return false
  const isGone = failure.status === 404 || (failure.status === 403 && !failure.code)
  return isGone && !leaving.has(serverId) && (watchers.has(serverId) || serverId in get().details)
}

export function watchServer(serverId: number): () => void {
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

/** The first connection of a session only makes up for what failed before it. */
export function catchUpServers(isFirst: boolean): void {
  const { serversLoaded, loadingServers, details } = get()
  const unwatched = Object.keys(details)
    .map(Number)
    .filter((id) => !watchers.has(id))
  if (!isFirst) set({ details: without(details, unwatched) })
  for (const serverId of watchers.keys()) {
    if (!isFirst || missing.has(serverId)) void loadServer(serverId, { quiet: true })
    else if (serverId in details) emit('channel:voice:queryServer', { serverId })
  }
  if ((serversLoaded || loadingServers) && (!isFirst || isListMissing)) void loadServers()
}

export function onServerRemoved({ serverId, reason }: { serverId: number; reason?: string }): void {
  if (!serverId) return
  const timer = leaving.get(serverId)
  const isOwnLeave = timer !== undefined
  if (timer) clearTimeout(timer)
  leaving.delete(serverId)
  if (!isOwnLeave) removalSeq.set(serverId, ++removals)

  const channelIds = get().details[serverId]?.channels.map(({ id }) => id) ?? []
  missing.delete(serverId)
  forgetReading(channelIds)
  forgetLoads(channelIds)
  set((state) => ({
    servers: state.servers.filter(({ id }) => id !== serverId),
    details: without(state.details, [serverId]),
    messages: without(state.messages, channelIds),
    historyLoaded: without(state.historyLoaded, channelIds),
    hasOlder: without(state.hasOlder, channelIds),
    typing: without(state.typing, channelIds),
    voice: without(state.voice, channelIds),
    activeChannelId: channelIds.includes(state.activeChannelId ?? 0) ? null : state.activeChannelId,
    removed: isOwnLeave ? state.removed : { ...state.removed, [serverId]: reason || 'kicked' },
  }))
  leaveCallOf(serverId, channelIds)
  if (isOwnLeave || reason === 'left') return
  toast(t(reason === 'banned' ? 'srv.youWereBanned' : 'srv.removedFromServer'))
}

function leaveCallOf(serverId: number, channelIds: number[]): void {
  const { call, hangUp } = useCall.getState()
  if (call?.scope !== 'channel') return
  if (call.serverId === serverId || channelIds.includes(call.id)) hangUp()
}

export async function leaveServer(serverId: number): Promise<void> {
  const { user } = useChat.getState()
  if (!user) return
  const isCurrent = sessionGuard()
  leaving.set(serverId, null)
  try {
    await api.leaveServer(serverId, user.id)
  } catch (failure) {
    if (isCurrent()) leaving.delete(serverId)
    throw failure
  }
  if (!isCurrent()) return
  // The event may have come before the answer.
  if (leaving.has(serverId))
    leaving.set(
      serverId,
      setTimeout(() => leaving.delete(serverId), LEAVE_ECHO_MS),
    )
  set(({ servers, details }) => ({
    servers: servers.filter(({ id }) => id !== serverId),
    details: without(details, [serverId]),
  }))
}

function addServer<Row extends Server>(reply: Row, myRole: Server['myRole']): void {
  const row = readServer({ ...reply, myRole })
  if (!row || get().servers.some(({ id }) => id === row.id)) return
  set(({ servers }) => ({ servers: [...servers, row] }))
}

export async function createServer(name: string, description?: string): Promise<Server> {
  const isCurrent = sessionGuard()
  const reply = await api.createServer(name, description)
  if (isCurrent()) addServer(reply, 'owner')
  return reply
}

async function join(asking: Promise<JoinedServer>): Promise<JoinedServer> {
  const isCurrent = sessionGuard()
  const reply = await asking
  if (isCurrent()) {
    addServer(reply, reply.myRole)
    unmark(new Set([reply.id]))
  }
  return reply
}

export const joinServer = (code: string): Promise<JoinedServer> => join(api.joinServer(code))

export async function joinPublic(serverId: number): Promise<JoinedServer> {
  const isCurrent = sessionGuard()
  const reply = await join(api.joinPublicServer(serverId))
  if (isCurrent()) void loadServers()
  return reply
}

export async function createChannel(serverId: number, channel: NewChannel): Promise<Channel> {
  const isCurrent = sessionGuard()
  const reply = await api.createChannel(serverId, channel)
  const made = readChannel(reply)
  const channels = get().details[serverId]?.channels
  if (made && channels && isCurrent() && !channels.some(({ id }) => id === made.id)) {
    set(({ details }) => ({ details: patchDetail(details, serverId, { channels: [...channels, made] }) }))
  }
  return made ?? reply
}

export async function discover(query: string): Promise<FoundServer[]> {
  const found = await api.discoverServers(query)
  const mine = new Set(get().servers.map(({ id }) => id))
  return found.map((row) => (mine.has(row.id) ? { ...row, isMember: true } : row))
}

export async function muteServer(serverId: number, minutes: number | null): Promise<void> {
  const isCurrent = sessionGuard()
  const { mutedUntil } = await api.muteServer(serverId, minutes === 0 ? { muted: false } : { minutes })
  if (isCurrent()) applyServerMute(serverId, mutedUntil ?? null)
}

function applyServerMute(serverId: number, mutedUntil: Mute): void {
  muteChanges += 1
  set(({ servers, details }) => ({
    servers: patchServer(servers, serverId, { mutedUntil }),
    details: patchDetail(details, serverId, { mutedUntil }),
  }))
}

function applyChannelMute(serverId: number, channelId: number, mutedUntil: Mute): void {
  muteChanges += 1
  const before = get()
  const details = patchChannel(before.details, serverId, channelId, { mutedUntil })
  const held = before.servers.find(({ id }) => id === serverId)?.mutedChannels ?? {}
  const others = without(held, [channelId])
  const mutedChannels = keepSame(held, mutedUntil ? { ...others, [channelId]: mutedUntil } : others)
  set({
    details,
    servers: recountServer(patchServer(before.servers, serverId, { mutedChannels }), details, serverId),
  })
  if (!details[serverId]) refreshSummaries()
}

export function onMuteChanged(event: EventPayload<'mute:changed'>): void {
  const mutedUntil = event.mutedUntil || null
  if (event.kind === 'server') applyServerMute(event.id, mutedUntil)
  if (event.kind === 'channel' && event.serverId) applyChannelMute(event.serverId, event.id, mutedUntil)
}

export async function markServerRead(serverId: number): Promise<void> {
  const isCurrent = sessionGuard()
  await api.markServerRead(serverId)
  if (isCurrent()) onServerRead({ serverId })
}

export function onServerRead({ serverId }: { serverId: number }): void {
  const nothing = { unreadCount: 0, mentionCount: 0 }
  set(({ servers, details }) => {
    const channels = mapChanged(details[serverId]?.channels ?? [], (channel) =>
      channel.unreadCount || channel.mentionCount ? { ...channel, ...nothing } : channel,
    )
    return {
      servers: patchServer(servers, serverId, nothing),
      details: patchDetail(details, serverId, { channels }),
    }
  })
}

/** A server's many small changes are answered by one reload. */
export function onServerChanged({ serverId, what }: { serverId: number; what?: string }): void {
  if (!serverId) return
  if (serverId in get().removed) {
    unmark(new Set([serverId]))
    void loadServers()
  }
  const change = changes.get(serverId) ?? {
    kinds: new Set<string>(),
    timer: setTimeout(() => void reloadChanged(serverId), changedDelay()),
  }
  change.kinds.add(what || 'detail')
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
