import { beforeEach, expect, it, vi } from 'vitest'
import type { User } from '@/core/protocol'
import { api } from '@/core/service/api'
import { networkError } from '@/core/service/apiError'
import { connect, later, signIn, useChat } from '@/messaging/testService'
import { saveProfileSetting } from './saveProfileSetting'

const refreshMe = vi.hoisted(() => vi.fn(async () => {}))

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))
vi.mock('@/accounts/accountRecord', () => ({
  refreshMe,
  patchAccount: (_id: number, fields: Partial<User>) =>
    useChat.setState(({ user }) => ({ user: user && { ...user, ...fields } })),
}))

const shown = () => useChat.getState().user?.dmPrivacy
const answers = () => [later<Partial<User>>(), later<Partial<User>>()] as const

beforeEach(() => {
  vi.restoreAllMocks()
  signIn()
  useChat.setState(({ user }) => ({ user: user && { ...user, dmPrivacy: 'everyone' } }))
})

it('shows a choice at once, and the old one again when it is refused', async () => {
  const [answer] = answers()
  vi.spyOn(api, 'updateProfile').mockReturnValue(answer.answer)
  const saved = saveProfileSetting('dmPrivacy', 'friends')
  expect(shown()).toBe('friends')
  answer.reject(new Error('no'))
  expect(await saved).toBe(false)
  expect(shown()).toBe('everyone')
})

it.each([
  ['taken', true, 'nobody'],
  ['refused', false, 'friends'],
] as const)('sends quick choices one after another; the last one is %s', async (_how, isTaken, held) => {
  const [one, two] = answers()
  const ask = vi.spyOn(api, 'updateProfile').mockReturnValueOnce(one.answer).mockReturnValueOnce(two.answer)
  const saves = [saveProfileSetting('callPrivacy', 'friends'), saveProfileSetting('callPrivacy', 'nobody')]
  expect(ask).toHaveBeenCalledTimes(1)
  one.resolve({})
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(2))
  if (isTaken) two.resolve({})
  else two.reject(new Error('no'))
  expect(await Promise.all(saves)).toEqual([!isTaken, isTaken])
  expect(useChat.getState().user?.callPrivacy).toBe(held)
})

it('gives the newest choice its own chance when the one before it is refused', async () => {
  const [one, two] = answers()
  vi.spyOn(api, 'updateProfile').mockReturnValueOnce(one.answer).mockReturnValueOnce(two.answer)
  const saves = [saveProfileSetting('callPrivacy', 'friends'), saveProfileSetting('callPrivacy', 'nobody')]
  one.reject(new Error('no'))
  two.resolve({})
  expect(await Promise.all(saves)).toEqual([false, true])
  expect(useChat.getState().user?.callPrivacy).toBe('nobody')
})

it('sends the last choice for the account that made it, in front or not', async () => {
  const ask = vi.spyOn(api, 'updateProfile').mockResolvedValue({})
  void saveProfileSetting('dmPrivacy', 'friends')
  const second = saveProfileSetting('dmPrivacy', 'everyone')
  signIn(2)
  expect(await second).toBe(true)
  expect(ask.mock.calls).toEqual([
    [{ dmPrivacy: 'friends' }, 1],
    [{ dmPrivacy: 'everyone' }, 1],
  ])
})

it('stands by a choice that the service took, whatever was read meanwhile', async () => {
  const [answer] = answers()
  vi.spyOn(api, 'updateProfile').mockReturnValue(answer.answer)
  const saved = saveProfileSetting('dmPrivacy', 'friends')
  useChat.setState(({ user }) => ({ user: user && { ...user, dmPrivacy: 'everyone' } }))
  answer.resolve({})
  expect(await saved).toBe(true)
  expect(shown()).toBe('friends')
})

it('sends a choice, though it seems to stand, while nobody knows what the service holds', async () => {
  const [lost, taken] = answers()
  const ask = vi.spyOn(api, 'updateProfile').mockReturnValueOnce(lost.answer).mockReturnValue(taken.answer)
  taken.resolve({})
  void saveProfileSetting('dmPrivacy', 'friends')
  const back = saveProfileSetting('dmPrivacy', 'everyone')
  lost.reject(networkError())
  expect(await back).toBe(true)
  expect(ask).toHaveBeenLastCalledWith({ dmPrivacy: 'everyone' }, 1)

  ask.mockRejectedValueOnce(networkError())
  expect(await saveProfileSetting('dmPrivacy', 'friends')).toBe(false)
  expect(shown()).toBe('everyone')
  expect(await saveProfileSetting('dmPrivacy', 'everyone')).toBe(true)
  expect(ask).toHaveBeenCalledTimes(4)
})

it('asks on the next line what the service holds, when the last one has lost that too', async () => {
  vi.spyOn(api, 'updateProfile').mockRejectedValue(networkError())
  refreshMe.mockReset().mockRejectedValueOnce(networkError())
  await saveProfileSetting('dmPrivacy', 'friends')
  connect()
  expect(refreshMe).toHaveBeenCalledTimes(2)
})
