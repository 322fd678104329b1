import { beforeEach, describe, expect, it, vi } from 'vitest'
import { create } from 'zustand'
import type { User } from '@/core/protocol'

interface FakeChat {
  status: string
  user: User | null
  switchAccount(id: number): Promise<boolean>
  beginAddAccount(): Promise<boolean>
  removeAccount(id: number): Promise<void>
}

const fakes = vi.hoisted(() => ({
  sessions: new Map<number, { token: string; user: unknown }>(),
  meWith: vi.fn(),
}))

vi.mock('@/messaging/chats/chatStore', () => ({
  useChat: create<FakeChat>()(() => ({
    status: 'signedIn',
    user: null,
    switchAccount: vi.fn(async () => true),
    beginAddAccount: vi.fn(async () => true),
    removeAccount: vi.fn(async (id) => void fakes.sessions.delete(id)),
  })),
}))
vi.mock('@/core/service/restClient', () => ({ meWith: fakes.meWith }))
vi.mock('@/core/session/tokenRenewals', () => ({ settleTokenChanges: async () => {} }))
vi.mock('@/core/session/heldAccounts', () => ({
  accountIndex: () => ({ active: 1, ids: [...fakes.sessions.keys()], used: {} }),
  heldSessions: () => [...fakes.sessions.values()],
  storedSession: (id: number) => fakes.sessions.get(id) ?? null,
  subscribeAccounts: vi.fn(),
  updateStoredSession: vi.fn(async (id: number, patch: object) => {
    const held = fakes.sessions.get(id)
    if (held) fakes.sessions.set(id, { ...held, ...patch })
  }),
}))

const { useCall } = await import('@/calls/callStore')
const { useChat } = (await import('@/messaging/chats/chatStore')) as unknown as {
  useChat: { getState(): FakeChat; setState(state: Partial<FakeChat>): void }
}
const { useToast } = await import('@/ui/toast/toast')
const { updateStoredSession } = await import('@/core/session/heldAccounts')
const { answerAsk, renewHeldTokens, RENEW_EVERY_MS, requestAddAccount, requestSwitch, syncAccountList } =
  await import('./accountSwitching')
const { coverPointNow, coverScreenMounted, coverScreenShown, holdCover } =
  await import('@/core/session/switchCover')
const { useAccounts } = await import('@/core/session/useAccounts')

const user = (id: number) => ({ id, username: `u${id}`, displayName: `User ${id}` }) as User
const tokenOf = (iat: number) => `x.${Buffer.from(JSON.stringify({ iat })).toString('base64url')}.y`
const hold = (...ids: number[]) => {
  fakes.sessions.clear()
  for (const id of ids) fakes.sessions.set(id, { token: `old${id}`, user: user(id) })
}

beforeEach(() => {
  vi.clearAllMocks()
  hold(1, 2, 3)
  useChat.setState({ status: 'signedIn', user: user(1) })
  useCall.setState({ phase: 'idle' })
})

describe('asking to change accounts', () => {
  it('needs no switch to the account in front, and none to an unknown one', async () => {
    expect(await requestSwitch(1)).toBe(true)
    expect(await requestSwitch(9)).toBe(false)
    expect(useChat.getState().switchAccount).not.toHaveBeenCalled()
  })

  it('asks before a running call ends; a newer question answers the older one with no', async () => {
    useCall.setState({ phase: 'active' })
    const first = requestSwitch(2)
    const second = requestSwitch(3)
    expect(await first).toBe(false)
    expect(useAccounts.getState().ask).toEqual({ kind: 'switch', id: 3 })
    answerAsk(true)
    expect(await second).toBe(true)
    expect(useChat.getState().switchAccount).toHaveBeenCalledExactlyOnceWith(3)
  })

  it('refuses a sixth account before it asks about the call', async () => {
    hold(1, 2, 3, 4, 5)
    useCall.setState({ phase: 'active' })
    expect(await requestAddAccount()).toBe(false)
    expect(useAccounts.getState().ask).toBeNull()
    expect(useToast.getState().message).toMatch(/۵|5/)
  })
})

it('wakes nobody when the accounts look the same', () => {
  syncAccountList()
  const { list } = useAccounts.getState()
  expect(list.map(({ id }) => id)).toEqual([1, 2, 3])
  hold(1, 2, 3)
  syncAccountList()
  expect(useAccounts.getState().list).toBe(list)
})

describe('the cover', () => {
  const shown = () => useAccounts.getState().cover !== null

  beforeEach(() => {
    vi.useFakeTimers()
    holdCover(null, coverPointNow())
    return () => vi.useRealTimers()
  })

  it.each([
    ['signedIn', 1, false],
    ['switching', null, false],
    ['signedIn', 2, true],
    ['signedOut', null, true],
  ] as const)('a screen shown at %s %s ends it: %s', (status, userId, ends) => {
    coverScreenShown({ status, userId })
    expect(shown()).toBe(!ends)
  })

  it('goes 2 s after a screen came up that never reports its transition', () => {
    coverScreenMounted({ status: 'signedIn', userId: 2 })
    vi.advanceTimersByTime(1000)
    coverScreenMounted({ status: 'signedIn', userId: 2 })
    vi.advanceTimersByTime(999)
    expect(shown()).toBe(true)
    vi.advanceTimersByTime(1)
    expect(shown()).toBe(false)
  })

  it('goes after 6 s in any case, each by its own time', () => {
    vi.advanceTimersByTime(5000)
    holdCover(null, coverPointNow())
    vi.advanceTimersByTime(5999)
    expect(shown()).toBe(true)
    vi.advanceTimersByTime(1)
    expect(shown()).toBe(false)
  })
})

describe('renewing tokens', () => {
  let day = 1
  /** Each pass a day later than the one before. */
  const pass = () => renewHeldTokens((day += 1) * RENEW_EVERY_MS)

  it('leaves the account in front and fresh tokens alone, and runs once a day', async () => {
    fakes.sessions.set(3, { token: tokenOf(((day + 1) * RENEW_EVERY_MS) / 1000), user: user(3) })
    fakes.meWith.mockResolvedValue({
      status: 200,
      refused: false,
      data: { id: 2, username: 'new', token: '' },
    })
    await pass()
    await renewHeldTokens(day * RENEW_EVERY_MS + RENEW_EVERY_MS - 1)
    expect(fakes.meWith).toHaveBeenCalledExactlyOnceWith('old2', 2)
    expect(fakes.sessions.get(2)).toMatchObject({ user: { username: 'new' } })
  })

  it('removes an account that the service refuses, and goes on', async () => {
    fakes.meWith.mockImplementation(async (_token, id) => ({ status: 401, refused: id === 2, data: null }))
    await pass()
    expect([...fakes.sessions.keys()]).toEqual([1, 3])
    expect(useToast.getState()).toMatchObject({ icon: '🔒' })
    expect(updateStoredSession).not.toHaveBeenCalled()
  })

  it('drops an answer for an account that came to the front meanwhile', async () => {
    hold(1, 2)
    fakes.meWith.mockImplementation(async () => {
      useChat.setState({ user: user(2) })
      return { status: 401, refused: true, data: null }
    })
    await pass()
    expect(fakes.sessions.has(2)).toBe(true)
  })
})
