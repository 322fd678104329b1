import { expect, it, vi } from 'vitest'
import { create } from 'zustand'
import { pause } from '@/core/pause'
import type { Conversation, Message, User } from '@/core/protocol'
import type { MessageNotification, PushService } from '@/platform/notices/noticeTypes'
import { files } from '@/platform/storage/files'
import { parseRecords } from './pushRegistrationRules'

const fakes = vi.hoisted(() => ({
  push: null as PushService | null,
  show: vi.fn<(notice: MessageNotification) => Promise<void>>(async () => {}),
  takeAway: vi.fn<(account: number) => Promise<void>>(async () => {}),
  sessions: new Map<number, { token: string; user: unknown }>(),
  /** How the service answers; by path and token. */
  reply: (_path: string, _token: string): { status: number; body?: unknown } | Promise<never> => ({
    status: 200,
  }),
  requests: [] as [path: string, token: string, body: unknown][],
  active: true,
  onForeground: [] as ((active: boolean) => void)[],
  handlers: {} as Record<string, (payload: unknown) => void>,
}))

vi.mock('@/platform/notices/pushService', () => ({
  get pushService() {
    return fakes.push
  },
}))
vi.mock('@/platform/notices/messageNotices', () => ({
  showMessageNotification: fakes.show,
  cancelAccountNotifications: fakes.takeAway,
}))
vi.mock('@/platform/device/foreground', () => {
  const foreground = {
    isActive: () => fakes.active,
    listen: (fn: (active: boolean) => void) => fakes.onForeground.push(fn),
  }
  return { foreground, attention: foreground }
})
vi.mock('@/core/service/http', () => ({
  exchange: async (
    _method: string,
    path: string,
    request: { headers: { Authorization: string }; body: unknown },
  ) => {
    const token = request.headers.Authorization.replace('Bearer ', '')
    fakes.requests.push([path, token, request.body])
    const { status, body = null } = await fakes.reply(path, token)
    return { status, ok: status < 300, body, garbled: false }
  },
}))
vi.mock('@/core/service/socket', () => ({
  registerSocketHandlers: (map: object) => Object.assign(fakes.handlers, map),
  setSocketAway: vi.fn(),
}))
vi.mock('@/core/session/otherLook', () => ({ unlessSeenElsewhere: (tell: () => void) => tell() }))
vi.mock('@/core/session/accountTokens', () => ({ getAuthToken: () => 'front' }))
vi.mock('@/core/service/restClient', () => ({ meWith: vi.fn() }))
vi.mock('@/core/session/heldAccounts', () => ({
  accountIndex: () => ({ ids: [], active: null, used: {} }),
  heldSessions: () => [...fakes.sessions.values()],
  storedSession: (id: number) => fakes.sessions.get(id) ?? null,
  subscribeAccounts: vi.fn(),
  updateStoredSession: vi.fn(),
}))
// A store of its own for each run: what earlier runs listen to stays still.
const newChat = () =>
  create<Record<string, unknown>>()(() => ({
    status: 'booting',
    user: null,
    conversations: [],
    activeConversationId: null,
    socketConnected: false,
  }))
let useChat = newChat()
vi.mock('@/messaging/chats/chatStore', () => ({
  get useChat() {
    return useChat
  },
}))

const config = {
  enabled: true,
  multi: true,
  android: { projectId: 'p', appId: 'a', apiKey: 'k', senderId: 's' },
}
const user = (id: number, more: Partial<User> = {}) =>
  ({ id, username: `u${id}`, displayName: '', ...more }) as User
const sent = (path: string) => fakes.requests.filter(([to]) => to === path).map(([, token]) => token)
const offline = () => Promise.reject(new Error('offline'))

/** One run of the app with these accounts held, the first one in front. */
async function run(...ids: number[]) {
  vi.resetModules()
  useChat = newChat()
  localStorage.clear()
  fakes.requests.length = 0
  fakes.onForeground.length = 0
  fakes.active = true
  fakes.reply = () => ({ status: 200, body: config })
  fakes.sessions.clear()
  for (const id of ids) fakes.sessions.set(id, { token: `t${id}`, user: user(id) })
  fakes.show.mockClear()
  fakes.push = {
    configure: async () => ({ playServices: true, available: true }),
    getToken: async () => 'device',
    deleteToken: vi.fn(async () => {}),
    onNewToken() {},
  }
  const host = await import('./pushHost')
  const { pushBeforeSignOut } = await import('@/core/session/pushHooks')
  const launch = await import('./pushLaunch')
  const { usePushStatus } = await import('./pushRegistration')
  const signIn = (id: number) => useChat.setState({ status: 'signedIn', user: user(id) })
  return { host, pushBeforeSignOut, launch, usePushStatus, signIn }
}

// The first load is slow; no test should pay for it.
await import('./pushHost')

const settled = () => pause(5)

it('registers every held account, each with its own token', async () => {
  const { host, signIn } = await run(1, 2)
  host.startPush()
  signIn(1)
  await settled()
  expect(sent('/push/register')).toEqual(['front', 't2'])
  expect(host.nativeAlertsMessages()).toBe(true)
})

it('deletes the push token when the only account leaves offline, though it still looks signed in', async () => {
  const { host, signIn, pushBeforeSignOut, usePushStatus } = await run(1)
  host.startPush()
  signIn(1)
  await settled()
  fakes.reply = offline
  pushBeforeSignOut('front', 1)
  expect(usePushStatus.getState().status).toBe('idle')
  await settled()
  expect(fakes.push?.deleteToken).toHaveBeenCalledOnce()
  expect(files.read('tavik-push.json')).toBeNull()
})

it('keeps trying to unregister one of two accounts that left offline', async () => {
  const { host, signIn, pushBeforeSignOut } = await run(1, 2)
  host.startPush()
  signIn(1)
  await settled()
  fakes.reply = offline
  pushBeforeSignOut('front', 1)
  await settled()
  expect(fakes.push?.deleteToken).not.toHaveBeenCalled()

  fakes.requests.length = 0
  fakes.reply = () => ({ status: 200, body: config })
  fakes.sessions.delete(1)
  signIn(2)
  await settled()
  expect(sent('/push/unregister')).toEqual(['front'])
  const [, , body] = fakes.requests.find(([path]) => path === '/push/register') ?? []
  expect(body).toMatchObject({ held: [2] })

  fakes.requests.length = 0
  fakes.onForeground.forEach((tell) => tell(true))
  await settled()
  expect(fakes.requests).toEqual([])
})

it('unregisters at once an account that left while it was being registered', async () => {
  const { host, signIn, pushBeforeSignOut } = await run(1, 2)
  host.startPush()
  fakes.reply = (path, token) => {
    if (path === '/push/register' && token === 'front') pushBeforeSignOut('front', 1)
    return { status: 200, body: config }
  }
  signIn(1)
  await settled()
  expect(sent('/push/unregister')).toEqual(['front', 'front'])
  expect(parseRecords(files.read('tavik-push.json')).has(1)).toBe(false)
})

it('is off where the service knows no push', async () => {
  const { host, signIn, usePushStatus } = await run(1)
  fakes.reply = () => ({ status: 404 })
  host.startPush()
  signIn(1)
  await settled()
  expect(usePushStatus.getState().status).toBe('off')
  expect(sent('/push/register')).toEqual([])
})

it('without a push client signs out with no request, and leaves no notice behind', async () => {
  const { host, signIn, pushBeforeSignOut } = await run(1)
  fakes.push = null
  host.startPush()
  signIn(1)
  pushBeforeSignOut('front', 1)
  await settled()
  expect(fakes.requests).toEqual([])
  expect(fakes.takeAway).toHaveBeenLastCalledWith(1)
})

it('opens the chat of a tapped notice once its account is in front', async () => {
  const { host, launch, signIn } = await run(1, 2)
  const push = vi.fn()
  launch.setNavigation(push)
  const { askLaunch } = await import('@/platform/notices/launchActions')
  askLaunch({ action: 'chat', conversationId: 7, account: 2 })
  host.startPush()
  expect(launch.openedFromNotification()).toBe(true)
  useChat.setState({
    switchAccount: async (id: number) => {
      useChat.setState({ status: 'switching', user: null })
      await settled()
      expect(push).not.toHaveBeenCalled()
      signIn(id)
      return true
    },
  })
  signIn(1)
  await settled()
  await settled()
  await settled()
  expect(push).toHaveBeenCalledExactlyOnceWith({ pathname: '/chat/[id]', params: { id: '7' } })
})

it('shows messages while the app is away, silently during a call', async () => {
  const { host, signIn } = await run(1)
  host.startPush()
  signIn(1)
  await settled()
  useChat.setState({ conversations: [{ id: 9, type: 'private', mutedUntil: null } as Conversation] })
  const message = {
    id: 5,
    conversationId: 9,
    senderId: 2,
    senderName: 'Omid',
    type: 'text',
    content: 'hi',
  } as Message
  fakes.handlers['message:new']?.(message)
  expect(fakes.show).not.toHaveBeenCalled()
  fakes.active = false
  fakes.handlers['message:new']?.(message)
  const { useCall } = await import('@/calls/callStore')
  useCall.setState({ phase: 'active' })
  fakes.handlers['message:new']?.(message)
  expect(fakes.show.mock.calls).toEqual([
    [expect.objectContaining({ text: 'hi', sound: true, account: 1 })],
    [expect.objectContaining({ sound: false, vibrate: false })],
  ])
})
