import { beforeEach, expect, it, vi } from 'vitest'
import type { User } from '@/core/protocol'
import type { AppSocket, SocketHandlers } from '@/core/service/socket'
import { callSound } from '@/platform/sound/callSound'
import { tellSound } from '@/platform/sound/soundEvents'

const ME = 1
const NAMES = { name: 'Omid', username: 'omid', avatar: null }
const OTHER = { userId: 2, ...NAMES, state: 'connected', muted: false, deafened: false, ping: null }
const CHAT = { id: 7, type: 'private', name: 'Sara' } as const
const ROOM = { id: 40, name: 'Café', serverId: 4 }

const fakes = vi.hoisted(() => ({
  sent: [] as [event: string, payload: Record<string, unknown>][],
  handlers: [] as SocketHandlers[],
  notice: null as string | null,
  notices: [] as (string | null)[],
  microphone: vi.fn(async () => true),
}))
const socket = vi.hoisted(() => ({
  connected: true,
  emit: (event: string, payload: Record<string, unknown>) => fakes.sent.push([event, payload]),
  on: vi.fn(),
  off: vi.fn(),
  io: {},
}))

vi.mock('@/core/service/socket', () => ({
  getSocket: () => socket as unknown as AppSocket,
  emit: (event: string, payload: Record<string, unknown>) => socket.connected && socket.emit(event, payload),
  endIfSilent: () => false,
  registerSocketHandlers: (handlers: SocketHandlers) => fakes.handlers.push(handlers),
}))
vi.mock('@/platform/notices/callNotices', () => ({
  // What was asked for last within one step counts.
  showOngoingCall: (call: { title: string } | null) => {
    fakes.notice = call?.title ?? null
    queueMicrotask(() => fakes.notices.push(fakes.notice))
  },
  cancelIncomingCall: async () => {},
  showIncomingCall: async () => {},
}))
vi.mock('@/platform/otherApps/askPermissions', () => ({
  askMicrophone: fakes.microphone,
  askNotifications: async () => {},
}))
const audio = {
  start: vi.spyOn(callSound, 'start').mockResolvedValue({ codec: 'opus', speaker: true }),
  setMuted: vi.spyOn(callSound, 'setMuted'),
}

const { currentSeat, setCallUser, useCall } = await import('./callStore')
const calls = useCall.getState
const start = useCall.getInitialState()

function tell<Event extends keyof SocketHandlers>(
  event: Event,
  ...payload: Parameters<NonNullable<SocketHandlers[Event]>>
): void {
  const handler = fakes.handlers[0]?.[event] as ((...args: unknown[]) => void) | undefined
  handler?.(...payload)
}
const sentNames = () => fakes.sent.map(([event]) => event).filter((event) => !event.startsWith('call:ping'))
const stateOf = (more: object) =>
  ({ scope: 'conv', conversationId: CHAT.id, active: true, participants: [], invites: [], ...more }) as never
const ring = (conversationId: number, more: object = {}) =>
  tell('call:incoming', { conversationId, callerId: 2, callerName: 'Sara', ...more } as never)

const soundHasStarted = () => vi.advanceTimersByTimeAsync(0)

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  setCallUser(null)
  useCall.setState(start, true)
  setCallUser({ id: ME } as User)
  tell('voice:config', { transport: 'relay', vadGate: true })
  fakes.sent.length = 0
  audio.setMuted.mockClear()
})

it('rings out until the other is there', async () => {
  expect(await calls().startCall(CHAT)).toBe(true)
  expect(fakes.sent[0]).toEqual([
    'call:initiate',
    { conversationId: 7, callType: 'audio', seat: currentSeat(), lk: 0 },
  ])
  expect(currentSeat()).toMatch(/^[\w-]{22}$/)
  tell('call:state', stateOf({ participants: [{ ...OTHER, userId: ME }] }))
  expect(calls()).toMatchObject({ phase: 'outgoing', call: { startedAt: null } })
  tell('call:state', stateOf({ participants: [{ ...OTHER, userId: ME }, OTHER] }))
  expect(calls()).toMatchObject({ phase: 'active', call: { startedAt: Date.now() } })
})

it('enters once for two touches, and not at all for a user who has gone while the question stood', async () => {
  await Promise.all([calls().startCall(CHAT), calls().startCall(CHAT)])
  expect(sentNames().filter((event) => event === 'call:initiate')).toHaveLength(1)
  calls().hangUp()
  fakes.microphone.mockImplementationOnce(async () => {
    setCallUser(null)
    return true
  })
  expect(await calls().joinChannel(ROOM)).toBe(false)
  expect(calls().phase).toBe('idle')
})

it.each([
  ['call.notConnected', () => useCall.setState({ transport: null })],
  ['call.webrtcUnsupported', () => useCall.setState({ transport: 'webrtc' })],
  ['call.micDenied', () => fakes.microphone.mockResolvedValueOnce(false)],
] as const)('refuses with a word: %s', async (key, prepare) => {
  const { t } = await import('@/i18n/text')
  prepare()
  expect(await calls().startCall(CHAT)).toBe(false)
  expect(calls()).toMatchObject({ phase: 'idle', notice: t(key) })
  expect(fakes.sent).toEqual([])
})

it('leaves one call before it enters another', async () => {
  await calls().joinChannel(ROOM)
  await calls().startCall(CHAT)
  const order = sentNames()
  expect(order.indexOf('channel:call:leave')).toBeLessThan(order.indexOf('call:initiate'))
  expect(order.indexOf('channel:call:leave')).toBeGreaterThan(-1)
})

it('rings over the next connection when the call was placed over a dead one', async () => {
  await calls().startCall(CHAT)
  fakes.sent.length = 0
  tell('connect')
  tell('call:ended', { conversationId: CHAT.id, reason: 'not_found' })
  expect(sentNames()).toEqual(expect.arrayContaining(['call:join', 'call:initiate']))
  expect(calls()).toMatchObject({ phase: 'outgoing', notice: null })
})

it('ends a call that was declined while the line was away', async () => {
  await calls().startCall(CHAT)
  const answered = (state: string) =>
    stateOf({ participants: [{ ...OTHER, userId: ME }], invites: [{ userId: OTHER.userId, state }] })
  tell('call:state', answered('ringing'))
  expect(calls().phase).toBe('outgoing')
  tell('connect')
  tell('call:state', answered('declined'))
  expect(calls().phase).toBe('idle')
})

it('comes back with the same seat after a lost connection', async () => {
  await calls().joinChannel(ROOM)
  const seat = currentSeat()
  fakes.sent.length = 0
  tell('connect')
  expect(fakes.sent[0]).toEqual([
    'channel:call:join',
    { channelId: 40, callType: 'audio', mv: 1, seat, lk: 0 },
  ])
})

it('shows that nobody hears the user while the line is away', async () => {
  await calls().startCall(CHAT)
  await soundHasStarted()
  const both = stateOf({ participants: [{ ...OTHER, userId: ME }, OTHER] })
  const states = () => calls().participants.map(({ state }) => state)
  tell('call:state', both)
  socket.connected = false
  vi.advanceTimersByTime(1000)
  expect(states()).toEqual(['reconnecting', 'connected'])
  socket.connected = true
  vi.advanceTimersByTime(1000)
  expect(states()).toEqual(['connected', 'connected'])
})

it('says once more that it has left, until the service knows', async () => {
  const leaving = () => {
    fakes.sent.length = 0
    tell('connect')
    return sentNames().filter((event) => /end|leave$/.test(event))
  }
  await calls().joinChannel(ROOM)
  await calls().startCall(CHAT)
  expect(leaving()).toEqual(['channel:call:leave'])
  tell('channel:call:user_left', { channelId: ROOM.id, userId: ME })
  calls().hangUp()
  expect(leaving()).toEqual(['call:end'])
  tell('call:state', stateOf({ active: false }))
  expect(leaving()).toEqual([])
})

it('does not end a call that another device may have joined since', async () => {
  await calls().startCall(CHAT)
  socket.connected = false
  fakes.sent.length = 0
  calls().hangUp()
  vi.advanceTimersByTime(20_000)
  socket.connected = true
  tell('connect')
  expect(sentNames()).not.toContain('call:end')
})

it('comes back once when the service has put the user out of a call that they are in', async () => {
  await calls().startCall({ ...CHAT, type: 'group' })
  const seat = currentSeat()
  fakes.sent.length = 0
  const joins = () => fakes.sent.filter(([event]) => event === 'call:join')
  tell('call:state', stateOf({ participants: [OTHER] }))
  tell('call:state', stateOf({ participants: [{ ...OTHER, userId: ME }, OTHER] }))
  expect(joins()).toEqual([])
  tell('call:state', stateOf({ participants: [OTHER] }))
  tell('call:state', stateOf({ participants: [OTHER] }))
  expect(joins()).toEqual([['call:join', { scope: 'conv', id: 7, callType: 'audio', seat, lk: 0 }]])
})

it('hands back the records of those who have not changed', async () => {
  await calls().startCall(CHAT)
  const tellPing = (ping: number) =>
    tell(
      'call:state',
      stateOf({
        participants: [
          { ...OTHER, userId: ME },
          { ...OTHER, ping },
        ],
      }),
    )
  tellPing(20)
  const before = calls().participants
  tellPing(20)
  expect(calls().participants).toBe(before)
  tellPing(90)
  expect(calls().participants.map((person, place) => person === before[place])).toEqual([true, false])
})

it('comes back to a channel at once, and takes the echo of its own leaving for no end of that stay', async () => {
  await calls().joinChannel(ROOM)
  calls().hangUp()
  fakes.sent.length = 0
  await calls().joinChannel(ROOM)
  tell('connect')
  expect(sentNames().filter((event) => /join|leave/.test(event))).toEqual(Array(2).fill('channel:call:join'))
  tell('channel:call:user_left', { channelId: ROOM.id, userId: ME })
  expect(calls().phase).toBe('active')
  tell('channel:call:user_left', { channelId: ROOM.id, userId: ME })
  expect(calls().phase).toBe('idle')
})

it.each([
  ['left', ME, () => calls().startCall(CHAT), () => calls().hangUp()],
  ['declined', OTHER.userId, () => ring(CHAT.id), () => calls().declineIncoming()],
])(
  'does not take the late news of a call that was %s for news of the next one',
  async (_, userId, begin, end) => {
    await begin()
    end()
    await calls().startCall(CHAT)
    tell('call:state', stateOf({ participants: [{ ...OTHER, userId }] }))
    tell('call:ended', { conversationId: CHAT.id, reason: 'ended' })
    tell('call:state', stateOf({ active: false }))
    expect(calls().phase).toBe('outgoing')
    tell('call:state', stateOf({ participants: [{ ...OTHER, userId: ME }] }))
    tell('call:ended', { conversationId: CHAT.id, reason: 'no_answer' })
    expect(calls().phase).toBe('idle')
  },
)

it.each([
  ['left', () => calls().startCall(CHAT), () => calls().hangUp()],
  ['declined', () => ring(CHAT.id), () => calls().declineIncoming()],
])(
  'begins the next call once the one that was %s is over, or nothing is heard of it',
  async (_, begin, end) => {
    const isBegun = () => sentNames().includes('call:initiate')
    const named = stateOf({ participants: [{ ...OTHER, userId: ME }] })
    const ended = { conversationId: CHAT.id, reason: 'ended' }
    for (const hear of [() => tell('call:ended', ended), () => vi.advanceTimersByTime(5000)]) {
      await begin()
      tell('call:state', named)
      end()
      fakes.sent.length = 0
      await calls().startCall(CHAT)
      tell('call:rejected', { conversationId: CHAT.id, reason: 'declined' })
      expect([calls().phase, isBegun()]).toEqual(['outgoing', false])
      hear()
      expect([calls().phase, isBegun()]).toEqual(['outgoing', true])
      tell('call:state', named)
      tell('call:ended', ended)
    }
  },
)

it('does not take the end of an older call for that of the one that was left', async () => {
  const ended = { conversationId: CHAT.id, reason: 'ended' }
  await calls().startCall(CHAT)
  calls().hangUp()
  await calls().startCall(CHAT)
  fakes.sent.length = 0
  ring(CHAT.id)
  tell('call:ended', ended)
  expect(sentNames()).toEqual([])
  tell('call:state', stateOf({ participants: [{ ...OTHER, userId: ME }] }))
  tell('call:ended', ended)
  expect(sentNames()).toContain('call:initiate')
})

const move = { fromChannelId: ROOM.id, toChannelId: 41, toName: 'Focus', by: { name: 'Omid' }, serverId: 4 }

it('never takes the notice of a call away for another call, or while its sound starts anew', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await calls().joinChannel(ROOM)
  await soundHasStarted()
  fakes.notices.length = 0
  tell('channel:call:moved', move)
  await soundHasStarted()
  tellSound('onError', { message: 'lost' })
  await soundHasStarted()
  expect(fakes.notices).toContain('Focus')
  expect(fakes.notices).not.toContain(null)
  calls().hangUp()
  expect(fakes.notice).toBeNull()
})

it('follows a moderator into another channel', async () => {
  await calls().joinChannel(ROOM)
  tell('channel:call:moved', move)
  await vi.waitFor(() => expect(calls().call?.id).toBe(41))
  expect(calls().notice).toContain('Omid')
})

it('comes back to the voice channel that was left for one without room', async () => {
  const full = { id: 41, name: 'Table for two', serverId: 4 }
  const refuse = () => tell('channel:call:refused', { channelId: full.id, reason: 'full' })
  await calls().joinChannel(ROOM)
  await calls().joinChannel(full)
  refuse()
  await vi.waitFor(() => expect(calls().call?.id).toBe(ROOM.id))
  expect(calls().notice).toMatch(/پر است/)

  // Whoever has sat there and is put out does not find themselves elsewhere.
  await calls().joinChannel(full)
  const participants = [{ ...OTHER, userId: ME }]
  tell('call:state', stateOf({ scope: 'channel', channelId: full.id, participants }))
  refuse()
  await soundHasStarted()
  expect(calls().call).toBeNull()
})

it('lets a ring go after a while, and at once when it was answered elsewhere', () => {
  ring(7)
  vi.advanceTimersByTime(44_000)
  expect(calls().incoming?.callerName).toBe('Sara')
  vi.advanceTimersByTime(1000)
  expect(calls().incoming).toBeNull()
  ring(7)
  tell('call:state', stateOf({ participants: [OTHER], invites: [{ userId: ME, state: 'answered' }] }))
  expect(calls().incoming).toBeNull()
})

it('tells a second caller that the user is busy, but no group', () => {
  ring(7)
  ring(8)
  ring(9, { isGroup: true })
  expect(fakes.sent).toEqual([['call:reject', { conversationId: 8, reason: 'busy' }]])
  expect(calls().incoming?.conversationId).toBe(7)
})

it('forgets a call that goes on elsewhere once nothing more is heard of it', async () => {
  tell('call:state', stateOf({ participants: [OTHER] }))
  expect(calls().ongoing[7]?.participants).toHaveLength(1)
  vi.advanceTimersByTime(20_050)
  expect(calls().ongoing).toEqual({})
  expect(await calls().joinOngoing(CHAT)).toBe(false)
})

it('keeps names of the wrong kind out of calls', () => {
  const nameless = { ...OTHER, name: {}, username: 7, avatar: [] }
  tell('call:state', stateOf({ participants: [null, {}, nameless] as never, invites: [null] as never }))
  expect(calls().ongoing[7]?.participants).toEqual([{ ...OTHER, name: '', username: '', avatar: null }])
  ring(7, { callerName: {} as never, callerAvatar: 7 as never })
  expect(calls().incoming).toMatchObject({ callerName: '', callerAvatar: null })
})

it('shows no way back into a private call that the user ended, but into one of a group', async () => {
  const here = stateOf({ participants: [{ ...OTHER, userId: ME }, OTHER] })
  for (const [type, left] of [
    ['private', undefined],
    ['group', [OTHER]],
  ] as const) {
    await calls().startCall({ ...CHAT, type })
    tell('call:state', here)
    calls().hangUp()
    expect(calls().ongoing[CHAT.id]?.participants).toEqual(left)
    // What the service said before it heard of that.
    tell('call:state', here)
    expect(calls().ongoing[CHAT.id]?.participants).toEqual(left)
    tell('call:state', stateOf({ active: false }))
  }
})

it('shows no way into a private call that the user declined', () => {
  ring(CHAT.id)
  tell('call:state', stateOf({ participants: [OTHER], invites: [{ userId: ME, state: 'ringing' }] }))
  calls().declineIncoming()
  tell('call:state', stateOf({ participants: [OTHER], invites: [{ userId: ME, state: 'declined' }] }))
  expect(calls().ongoing).toEqual({})
})

it('starts the next call as muted as the last one ended, before any sound is taken', async () => {
  calls().toggleMute()
  await calls().startCall(CHAT)
  await soundHasStarted()
  const { start } = audio
  expect(audio.setMuted.mock.calls[0]).toEqual([true])
  expect(audio.setMuted.mock.invocationCallOrder[0]).toBeLessThan(start.mock.invocationCallOrder.at(-1) ?? 0)
  tellSound('onFrame', { data: new Uint8Array(3), ts: 0, codec: 'opus' })
  expect(sentNames()).not.toContain('call:audio')
  expect(sentNames()).toContain('call:selfState')
})

it('starts lost sound anew once, and then ends the call', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await calls().startCall(CHAT)
  await soundHasStarted()
  const seat = currentSeat()
  const starts = audio.start.mock.calls.length
  tellSound('onError', { message: 'gone' })
  await vi.waitFor(() => expect(audio.start).toHaveBeenCalledTimes(starts + 1))
  await Promise.resolve()
  expect(currentSeat()).toBe(seat)
  await vi.advanceTimersByTimeAsync(10)
  tellSound('onError', { message: 'gone again' })
  expect(calls().phase).toBe('idle')
  expect(sentNames()).toContain('call:end')
})

it('hangs up from its notice while it still waits for the end of the last call there', async () => {
  await calls().startCall(CHAT)
  calls().hangUp()
  await calls().startCall(CHAT)
  tellSound('onHangupRequested', {})
  expect(calls().phase).toBe('idle')
})

it('enters a call before its sound starts, and tells why that failed', async () => {
  audio.start.mockRejectedValueOnce(new Error('no device'))
  expect(await calls().startCall(CHAT)).toBe(true)
  expect(calls().phase).toBe('outgoing')
  await soundHasStarted()
  expect(calls()).toMatchObject({ phase: 'idle', notice: expect.stringContaining('no device') })
})
