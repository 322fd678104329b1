import { beforeEach, expect, it, vi } from 'vitest'
import { ApiError } from '@/core/service/apiError'
import { AccountsFullError } from '@/core/session/accountIndex'
import { useLangStore } from '@/i18n/langState'
import { useToast } from '@/ui/toast/toast'
import { createFlowKit, type OpenGate, type SignInReply } from './flowKit'

const completeSignIn = vi.hoisted(() => vi.fn(async () => {}))
vi.mock('@/messaging/chats/chatStore', () => ({ useChat: { getState: () => ({ completeSignIn }) } }))

const reply = { token: 't', user: { id: 1 } } as SignInReply
let gate: OpenGate | null = null
let shown = true
const askNewPassword = vi.fn()
const kit = createFlowKit({ isShown: () => shown, openGate: (opened) => (gate = opened), askNewPassword })

beforeEach(() => {
  useLangStore.setState({ lang: 'en' })
  useToast.getState().hide()
  completeSignIn.mockReset()
  gate = null
  shown = true
})

it('lets one request at a time through', () => {
  expect([kit.claim(), kit.claim(), kit.busy]).toEqual([true, false, true])
  kit.release()
  expect(kit.claim()).toBe(true)
  kit.release()
})

it('keeps the password for the end of the sign-in that a gate holds up', async () => {
  const opts = { password: 'secret' }
  const data = { twoFactorTicket: 'ticket' }
  expect(kit.takeGate(new ApiError('…', 401, 'two_factor_required', null, data), opts)).toBe(true)
  expect(gate).toMatchObject({ step: { ticket: 'ticket' }, opts })
  expect(kit.takeGate(new ApiError('…', 401, 'otp_wrong'), opts)).toBe(false)
  await kit.finish(reply, opts)
  expect(completeSignIn).toHaveBeenCalledExactlyOnceWith(reply, 'secret')
})

it.each([
  [{ linked: true }, { ...reply, phoneLinked: true }, /your mobile number was added/],
  [{ linked: true }, { ...reply, phoneLinked: false }, /Choose a new password first/],
  [{ toast: 'Welcome!' }, reply, /^Welcome!$/],
])('tells after %o what came of it', async (opts, answer, words) => {
  expect(await kit.finish(answer, opts)).toBeUndefined()
  expect(useToast.getState().message).toMatch(words)
})

it('asks for a new password first where the old one was forgotten and may be replaced', async () => {
  await kit.finish(reply, { forgot: true })
  expect(completeSignIn).toHaveBeenCalledOnce()
  const fresh = { ...reply, user: { ...reply.user, passwordWithoutCurrentS: 600 } }
  await kit.finish(fresh, { forgot: true })
  expect(askNewPassword).toHaveBeenCalledExactlyOnceWith(fresh)
  expect(completeSignIn).toHaveBeenCalledOnce()
})

it('says that a sixth account finds no room, while somebody can read it', async () => {
  completeSignIn.mockRejectedValue(new AccountsFullError())
  expect(await kit.finish(reply, { toast: 'Welcome!' })).toContain('up to 5 accounts')
  expect(useToast.getState().message).toBeNull()
  shown = false
  expect(await kit.finish(reply)).toBeUndefined()
})
