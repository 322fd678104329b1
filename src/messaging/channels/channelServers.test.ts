import { afterEach, beforeEach, describe, expect, it, vi, type MockInstance } from 'vitest'
import { useCall } from '@/calls/callStore'
import { pause } from '@/core/pause'
import type { Channel, Server, ServerDetail } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError, networkError, RETRY_MS } from '@/core/service/apiError'
import { connect, disconnect, later, signIn, signOut, socket, tell } from '@/messaging/testService'
import { useToast } from '@/ui/toast/toast'
import { knownServer } from './channelsState'
import { useChannels } from './channelsStore'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

const row = (id: number, more: Partial<Server> = {}) =>
  ({ id, name: `S${id}`, unreadCount: 0, mentionCount: 0, mutedChannels: {}, ...more }) as Server
const channel = (id: number, more: Partial<Channel> = {}) =>
  ({ id, name: `c${id}`, type: 'text', unreadCount: 0, mentionCount: 0, ...more }) as Channel
const detail = (id: number, ...channels: Channel[]) => ({ ...row(id), channels }) as ServerDetail

const store = () => useChannels.getState()
const ids = () => store().servers.map(({ id }) => id)
const settle = () => vi.advanceTimersByTimeAsync(0)
const gone = () => new ApiError('سرور پیدا نشد', 404)

let myServers: MockInstance<typeof api.myServers>
let server: MockInstance<typeof api.server>

beforeEach(() => {
  vi.useFakeTimers()
  myServers = vi.spyOn(api, 'myServers').mockResolvedValue([row(1), row(2)])
  server = vi.spyOn(api, 'server').mockImplementation(async (id) => detail(id, channel(id * 10)))
  useToast.getState().hide()
  signIn()
})

afterEach(() => {
  signOut()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

describe('the list', () => {
  it('of one account never reaches the next', async () => {
    const old = later<Server[]>()
    const oldDetail = later<ServerDetail>()
    myServers.mockReturnValueOnce(old.answer)
    server.mockReturnValueOnce(oldDetail.answer)
    const loads = [store().loadServers(), store().loadServer(7)]
    signOut()
    signIn(2)
    old.resolve([row(7)])
    oldDetail.resolve(detail(7))
    await Promise.all(loads)
    expect(store()).toMatchObject({ servers: [], serversLoaded: false, details: {} })
    await store().loadServers()
    expect(ids()).toEqual([1, 2])
  })

  it('that could not be loaded offline comes with the first connection', async () => {
    const release = store().watchServer(1)
    myServers.mockRejectedValueOnce(networkError())
    server.mockRejectedValueOnce(networkError())
    await store().loadServers()
    await store().loadServer(1, { quiet: true })
    expect(store()).toMatchObject({ servers: [], serversLoaded: true, loadingServers: false })
    connect()
    await settle()
    expect(ids()).toEqual([1, 2])
    expect(store().details[1]?.id).toBe(1)
    release()
  })

  it('is not asked for again by the first connection when it is there', async () => {
    await store().loadServers()
    connect()
    await settle()
    expect(myServers).toHaveBeenCalledTimes(1)
    disconnect()
    connect()
    await settle()
    expect(myServers).toHaveBeenCalledTimes(2)
  })

  it('of the channels is tried again after a failure, though an older answer comes', async () => {
    const release = store().watchServer(1)
    connect()
    const old = later<ServerDetail>()
    server.mockReturnValueOnce(old.answer).mockRejectedValueOnce(networkError())
    const loads = [1, 2].map(() => store().loadServer(1, { quiet: true }))
    await settle()
    old.resolve(detail(1))
    await Promise.all(loads)
    await vi.advanceTimersByTimeAsync(RETRY_MS)
    expect(store().details[1]?.channels).toHaveLength(1)
    release()
  })

  it('and an open server learn soon what was written before the first connection', async () => {
    const release = store().watchServer(1)
    await Promise.all([store().loadServers(), store().loadServer(1)])
    myServers.mockResolvedValue([row(1), row(2, { unreadCount: 3 })])
    server.mockResolvedValue(detail(1, channel(10, { unreadCount: 2 })))
    connect()
    await vi.advanceTimersByTimeAsync(5000)
    expect(store().servers.map(({ unreadCount }) => unreadCount)).toEqual([2, 3])
    release()
  })

  it('is the newest one asked for, in whatever order the answers come', async () => {
    const [old, oldDetail] = [later<Server[]>(), later<ServerDetail>()]
    myServers.mockReturnValueOnce(old.answer).mockResolvedValueOnce([row(1)])
    server.mockReturnValueOnce(oldDetail.answer).mockResolvedValueOnce(detail(1, channel(11)))
    const loads = [store().loadServers(), store().loadServer(1)]
    await Promise.all([store().loadServers(), store().loadServer(1)])
    old.resolve([row(1), row(2)])
    oldDetail.resolve(detail(1))
    await Promise.all(loads)
    expect(ids()).toEqual([1])
    expect(store().details[1]?.channels).toHaveLength(1)
  })

  it('knows of a mute that changed while it was on its way', async () => {
    await store().loadServers()
    await store().loadServer(1)
    const [old, oldDetail] = [later<Server[]>(), later<ServerDetail>()]
    myServers.mockReturnValueOnce(old.answer).mockResolvedValue([row(1, { mutedUntil: 'forever' })])
    server.mockReturnValueOnce(oldDetail.answer).mockResolvedValue({ ...detail(1), mutedUntil: 'forever' })
    const loads = [store().loadServers(), store().loadServer(1)]
    tell('mute:changed', { kind: 'server', id: 1, mutedUntil: 'forever' })
    old.resolve([row(1)])
    oldDetail.resolve(detail(1))
    await Promise.all(loads)
    expect([store().servers[0]?.mutedUntil, store().details[1]?.mutedUntil]).toEqual(['forever', 'forever'])
  })

  it('knows who came and went while it was on its way', async () => {
    await store().loadServers()
    const old = later<Server[]>()
    const oldDetail = later<ServerDetail>()
    myServers.mockReturnValueOnce(old.answer)
    server.mockReturnValueOnce(oldDetail.answer)
    const loads = [store().loadServers(), store().loadServer(1)]
    vi.spyOn(api, 'leaveServer').mockResolvedValue()
    vi.spyOn(api, 'joinServer').mockResolvedValue(row(3))
    await store().leaveServer(1)
    tell('server:removed', { serverId: 1, reason: 'left' })
    await store().joinServer('CODE')
    old.resolve([row(1), row(2)])
    oldDetail.resolve(detail(1))
    await Promise.all(loads)
    expect(ids()).toEqual([2, 3])
    expect(store()).toMatchObject({ details: {}, removed: {} })
  })

  it.each([
    ['counts', 1],
    ['does not count', 0],
  ])('counts a message once that came while the answer was on its way, which %s it', async (_, counted) => {
    const unread = (count: number) => detail(1, channel(10, { unreadCount: count }))
    const opening = later<ServerDetail>()
    myServers.mockResolvedValue([row(1), row(2)])
    await store().loadServers()
    const listing = later<Server[]>()
    myServers.mockReturnValueOnce(listing.answer)
    server.mockReturnValueOnce(opening.answer)
    const loads = [store().loadServers(), store().loadServer(1)]
    for (const serverId of [1, 2]) {
      tell('channel:activity', { serverId, channelId: serverId * 10, senderId: 2, messageId: 5 })
    }
    myServers.mockResolvedValue([row(1, { unreadCount: 1 }), row(2, { unreadCount: 1 })])
    server.mockResolvedValue(unread(1))
    listing.resolve([row(1, { unreadCount: counted }), row(2, { unreadCount: counted })])
    opening.resolve(unread(counted))
    await Promise.all(loads)
    await vi.advanceTimersByTimeAsync(6000)
    expect(store().servers.map(({ unreadCount }) => unreadCount)).toEqual([1, 1])
    expect(store().details[1]?.channels[0]?.unreadCount).toBe(1)
  })

  it('keeps the rows that did not change', async () => {
    await store().loadServers()
    const before = store().servers
    myServers.mockResolvedValue([row(1), row(2, { unreadCount: 3 })])
    await store().loadServers()
    expect(store().servers[0]).toBe(before[0])
    expect(store().servers[1]?.unreadCount).toBe(3)
  })
})

const known = () => knownServer(store(), 1)?.channels.length

describe('an opened server', () => {
  it('can be shown after a reconnect while it comes anew, but not once it is lost', async () => {
    connect()
    await store().loadServer(1)
    disconnect()
    connect()
    expect(store().details).toEqual({})
    expect(known()).toBe(1)
    server.mockResolvedValue(detail(1))
    await store().loadServer(1)
    expect(known()).toBe(0)
    tell('server:removed', { serverId: 1, reason: 'left' })
    expect(known()).toBeUndefined()
  })

  it('comes anew without the mentions of a channel that was read meanwhile', async () => {
    connect()
    await store().loadServer(1)
    disconnect()
    connect()
    vi.spyOn(api, 'channelMessages').mockResolvedValue([])
    const late = later<ServerDetail>()
    server.mockReturnValue(late.answer)
    const loading = store().loadServer(1)
    store().openChannel(10, 'text')
    await settle()
    store().closeChannel(10)
    late.resolve(detail(1, channel(10, { unreadCount: 2, mentionCount: 1 })))
    await loading
    expect(store().details[1]?.channels).toMatchObject([channel(10)])
  })

  it('is asked for again while a screen waits for it and the service fails', async () => {
    connect()
    const release = store().watchServer(1)
    server.mockRejectedValueOnce(new ApiError('HTTP 500', 500)).mockRejectedValueOnce(networkError())
    await store().loadServer(1)
    await vi.advanceTimersByTimeAsync(RETRY_MS)
    expect(known()).toBeUndefined()
    await vi.advanceTimersByTimeAsync(RETRY_MS)
    expect(known()).toBe(1)
    server.mockClear()
    server.mockRejectedValueOnce(networkError())
    release()
    await store().loadServer(2)
    await vi.advanceTimersByTimeAsync(RETRY_MS)
    expect(server).toHaveBeenCalledTimes(1)
  })
})

describe('a server that changes', () => {
  it('while it is loaded for the first time is loaded once more', async () => {
    const release = store().watchServer(1)
    const old = later<ServerDetail>()
    server.mockReturnValueOnce(old.answer).mockResolvedValue(detail(1))
    const loading = store().loadServer(1)
    tell('server:changed', { serverId: 1, what: 'roles' })
    old.resolve(detail(1, channel(10)))
    await loading
    expect(known()).toBe(1)
    await vi.advanceTimersByTimeAsync(1500)
    expect(known()).toBe(0)
    release()
  })

  it('is asked for until it comes when the service fails', async () => {
    connect()
    const release = store().watchServer(1)
    await store().loadServer(1)
    server.mockRejectedValueOnce(new ApiError('HTTP 503', 503)).mockResolvedValue(detail(1))
    tell('server:changed', { serverId: 1, what: 'channels' })
    await vi.advanceTimersByTimeAsync(1500)
    expect(known()).toBe(1)
    await vi.advanceTimersByTimeAsync(RETRY_MS)
    expect(known()).toBe(0)
    release()
    myServers.mockRejectedValueOnce(new ApiError('HTTP 503', 503))
    await store().loadServers()
    expect(store().serversFailed).toBe(true)
    await vi.advanceTimersByTimeAsync(RETRY_MS)
    expect(ids()).toEqual([1, 2])
  })

  it('comes into the list when it was joined on another device', async () => {
    await store().loadServers()
    myServers.mockResolvedValue([row(1), row(2), row(3)])
    tell('server:changed', { serverId: 3, what: 'members' })
    await vi.advanceTimersByTimeAsync(1500)
    expect(ids()).toEqual([1, 2, 3])
  })

  it('is not fetched anew for each message, and counts them all the same', async () => {
    connect()
    const release = store().watchServer(1)
    await store().loadServers()
    let written = 0
    const answerLate = async () => {
      const unreadCount = written
      await pause(300)
      return unreadCount
    }
    server.mockImplementation(async () => detail(1, channel(10, { unreadCount: await answerLate() })))
    myServers.mockImplementation(async () => [row(1), row(2, { unreadCount: await answerLate() })])
    void store().loadServer(1)
    for (; written < 50; await vi.advanceTimersByTimeAsync(200)) {
      written += 1
      for (const serverId of [1, 2]) {
        tell('channel:activity', { serverId, channelId: serverId * 10, senderId: 2, messageId: written })
      }
      if (written === 20) void store().loadServers()
    }
    expect(store().servers.map(({ unreadCount }) => unreadCount)).toEqual([50, 50])
    expect([server.mock.calls.length, myServers.mock.calls.length]).toEqual([1, 2])
    release()
  })
})

describe('a removal', () => {
  it('holds against a list asked for before it, and not against a later one', async () => {
    const old = later<Server[]>()
    myServers.mockReturnValueOnce(old.answer)
    const load = store().loadServers()
    tell('server:removed', { serverId: 1, reason: 'left' })
    old.resolve([row(1), row(2)])
    await load
    expect(ids()).toEqual([2])
    expect(store().removed).toEqual({ 1: 'left' })
    expect(useToast.getState().message).toBeNull()

    await store().loadServers()
    expect(ids()).toEqual([1, 2])
    expect(store().removed).toEqual({})
  })

  it('is read from a refusal in the words of the service, for a server in use', async () => {
    server.mockRejectedValue(gone())
    await store().loadServer(5, { quiet: true })
    expect(store().removed).toEqual({})

    const release = store().watchServer(5)
    server.mockRejectedValue(new ApiError('HTTP 404', 404))
    await store().loadServer(5, { quiet: true })
    server.mockRejectedValue(new ApiError('نه', 403, 'missing_permission'))
    await store().loadServer(5, { quiet: true })
    expect(store().removed).toEqual({})

    server.mockRejectedValue(gone())
    await store().loadServer(5)
    expect(store().removed).toEqual({ 5: 'kicked' })
    release()
  })

  it('takes the channels along and ends the call in them', async () => {
    const hangUp = vi.fn()
    useCall.setState({ hangUp, call: { scope: 'channel', id: 10 } as never })
    vi.spyOn(api, 'channelMessages').mockResolvedValue([])
    await store().loadServer(1)
    store().openChannel(10)
    await settle()
    tell('server:removed', { serverId: 1, reason: 'banned' })
    expect(store()).toMatchObject({ details: {}, messages: {}, historyLoaded: {}, activeChannelId: null })
    expect(hangUp).toHaveBeenCalled()
    useCall.setState({ call: null })
  })

  it('by leaving leaves no mark, once', async () => {
    vi.spyOn(api, 'leaveServer').mockResolvedValue()
    await store().loadServers()
    await store().leaveServer(1)
    expect(ids()).toEqual([2])
    tell('server:removed', { serverId: 1, reason: 'left' })
    expect(store().removed).toEqual({})
    tell('server:removed', { serverId: 1, reason: 'kicked' })
    expect(store().removed).toEqual({ 1: 'kicked' })
  })
})

describe('changes', () => {
  it('of one server are gathered into one reload', async () => {
    connect()
    await store().loadServer(1)
    store().openChannel(10, 'voice')
    server.mockClear()
    tell('server:changed', { serverId: 1, what: 'channels' })
    tell('server:changed', { serverId: 1, what: 'roles' })
    tell('server:changed', { serverId: 1, what: 'members' })
    await vi.advanceTimersByTimeAsync(1500)
    expect(server).toHaveBeenCalledTimes(1)
    expect(myServers).not.toHaveBeenCalled()
    expect(socket.told('channel:join')).toEqual([10, 10])
  })

  it('that go on make ever fewer reloads, and the last one is not forgotten', async () => {
    // The first reload comes after 300 to 1500 ms, and all others later by as much.
    vi.spyOn(Math, 'random').mockReturnValue(0.5)
    await store().loadServer(1)
    server.mockClear()
    for (let step = 0; step < 120; step++) {
      tell('server:changed', { serverId: 1, what: 'channels' })
      await vi.advanceTimersByTimeAsync(500)
    }
    expect(server.mock.calls.length).toBeLessThan(10)
    server.mockResolvedValue(detail(1, channel(77)))
    tell('server:changed', { serverId: 1, what: 'channels' })
    await vi.advanceTimersByTimeAsync(60_000)
    expect(store().details[1]?.channels[0]?.id).toBe(77)
    server.mockClear()
    tell('server:changed', { serverId: 1, what: 'channels' })
    await vi.advanceTimersByTimeAsync(1500)
    expect(server).toHaveBeenCalledTimes(1)
  })

  it('of servers that are not open refresh the counts, at most every 5 s', async () => {
    await store().loadServers()
    myServers.mockClear()
    myServers.mockResolvedValue([row(1, { unreadCount: 4 }), row(2)])
    tell('server:changed', { serverId: 1, what: 'channels' })
    tell('server:changed', { serverId: 2, what: 'channels' })
    await vi.advanceTimersByTimeAsync(15_000)
    expect(store().servers.map(({ unreadCount }) => unreadCount)).toEqual([4, 0])
    const asked = myServers.mock.calls.length
    tell('channel:read', { serverId: 1, channelId: 99, messageId: 5 })
    tell('channel:read', { serverId: 1, channelId: 98, messageId: 6 })
    await vi.advanceTimersByTimeAsync(5000)
    expect(myServers.mock.calls.length - asked).toBe(1)
  })

  it('of a mute reach the channel, the row and its count', async () => {
    server.mockResolvedValue(detail(1, channel(10, { unreadCount: 3 }), channel(11, { unreadCount: 2 })))
    await store().loadServers()
    await store().loadServer(1)
    expect(store().servers[0]?.unreadCount).toBe(5)
    const other = store().servers[1]
    tell('mute:changed', { kind: 'channel', id: 10, serverId: 1, mutedUntil: 'forever' })
    expect(store().servers[0]).toMatchObject({ unreadCount: 2, mutedChannels: { 10: 'forever' } })
    tell('mute:changed', { kind: 'channel', id: 10, serverId: 1, mutedUntil: null })
    expect(store().servers[0]).toMatchObject({ unreadCount: 5, mutedChannels: {} })
    tell('server:read', { serverId: 1 })
    expect(store().servers[0]?.unreadCount).toBe(0)
    expect(store().details[1]?.channels.map(({ unreadCount }) => unreadCount)).toEqual([0, 0])
    expect(store().servers[1]).toBe(other)
  })
})

it('counts what others write and mentions, also where a server is not open', async () => {
  await store().loadServers()
  await store().loadServer(1)
  const event = { serverId: 1, channelId: 10, senderId: 2, messageId: 5 }
  tell('channel:activity', { ...event, count: 250 })
  tell('channel:activity', { ...event, senderId: 1, channelId: 77 })
  tell('mention:new', event)
  expect(store().servers[0]).toMatchObject({ unreadCount: 100, mentionCount: 1 })
  tell('channel:activity', { ...event, serverId: 2, count: 0 })
  tell('mention:new', { ...event, serverId: 2 })
  expect(store().servers[1]).toMatchObject({ unreadCount: 1, mentionCount: 1 })
  tell('channel:activity', { ...event, senderId: 1 })
  expect(store().servers[0]).toMatchObject({ unreadCount: 0, mentionCount: 0 })
})

it('names a voice by what is known of it', () => {
  const voice = { userId: 3, username: 'sara' } as never
  tell('channel:voice:serverState', { serverId: 1, states: [{ channelId: 12, participants: [voice] }] })
  const people = store().voice[12]
  expect(people?.[0]).toMatchObject({ name: 'sara', username: 'sara' })
  tell('channel:voice:state', { channelId: 12, participants: [voice] })
  expect(store().voice[12]).toBe(people)
})
