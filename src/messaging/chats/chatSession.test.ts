import { beforeEach, describe, expect, it } from 'vitest'
import { AccountsFullError } from '@/core/session/accountIndex'
import { getAuthToken, renewToken } from '@/core/session/accountTokens'
import { accountIndex, removeStoredAccount } from '@/core/session/heldAccounts'
import { useAccounts } from '@/core/session/useAccounts'
import { aUser } from '@/messaging/testRecords'
import { useToast } from '@/ui/toast/toast'
import { readOutboxText } from './outboxFile'
import { testChat } from './testChat'

beforeEach(async () => {
  localStorage.clear()
  for (const id of accountIndex().ids) await removeStoredAccount(id)
  useAccounts.setState({ returnTo: null, prefill: null, switchingTo: null })
})

async function signedIn(...ids: number[]) {
  const t = testChat()
  for (const id of ids) await t.signIn(aUser({ id }))
  return t
}

const where = (t: ReturnType<typeof testChat>) => [t.chat().status, t.chat().user?.id ?? null, getAuthToken()]

it('starts with the session that is held, or at the sign-in screen', async () => {
  const first = testChat()
  await first.chat().bootstrap()
  expect(where(first)).toEqual(['signedOut', null, null])
  await first.signIn(aUser({ id: 3 }))
  const next = testChat()
  await next.chat().bootstrap()
  expect(where(next)).toEqual(['signedIn', 3, 'token-3'])
})

describe('signing out', () => {
  it('enters the account that was used last, and drops what waited', async () => {
    const t = await signedIn(1, 2)
    t.chat().sendText(1, 'never sent')
    await t.finish(t.chat().logout())
    expect(where(t)).toEqual(['signedIn', 1, 'token-1'])
    expect([readOutboxText(2), accountIndex().ids]).toEqual([null, [1]])
  })

  it.each([
    { after: 1000, to: ['signedOut', null, null], returnTo: 1, prefill: 'user2' },
    { after: 31_000, to: ['signedIn', 1, 'token-1'], returnTo: null, prefill: null },
  ])('by the service $after ms after a switch', async ({ after, to, returnTo, prefill }) => {
    const t = await signedIn(2, 1)
    await t.finish(t.chat().switchAccount(2))
    await t.clock.pass(after)
    await t.finish(t.chat().logout({ revoked: true }))
    expect(where(t)).toEqual(to)
    expect(useAccounts.getState()).toMatchObject({ returnTo, prefill })
    expect(useToast.getState().icon).toBe('🔒')
  })

  it('of an account that has left meanwhile does nothing', async () => {
    const t = await signedIn(1, 2)
    const switching = t.chat().switchAccount(1)
    const leaving = t.chat().logout({ revoked: true })
    await t.finish(Promise.all([switching, leaving]))
    expect(where(t)).toEqual(['signedIn', 1, 'token-1'])
    expect(accountIndex().ids).toEqual([1, 2])
  })
})

it('removes an account that has come to the front meanwhile as one that signs out', async () => {
  const t = await signedIn(1, 2)
  const switching = t.chat().switchAccount(1)
  await t.finish(Promise.all([switching, t.chat().removeAccount(1)]))
  expect(where(t)).toEqual(['signedIn', 2, 'token-2'])
  expect(accountIndex().ids).toEqual([2])
})

it('switches one after the other, whatever was asked in between', async () => {
  const t = await signedIn(1, 2, 3)
  const answers = await t.finish(Promise.all([1, 2, 9, 2].map((id) => t.chat().switchAccount(id))))
  expect(answers).toEqual([true, true, false, true])
  expect(where(t)).toEqual(['signedIn', 2, 'token-2'])
})

it('leaves the screens as they are until the cover hides them', async () => {
  const t = await signedIn(1, 2)
  const switching = t.chat().switchAccount(1)
  await t.clock.pass(100)
  expect([useAccounts.getState().cover?.to?.id, ...where(t)]).toEqual([1, 'signedIn', 2, 'token-2'])
  expect(await t.finish(switching)).toBe(true)
  expect(where(t)).toEqual(['signedIn', 1, 'token-1'])
})

it('enters an account with the token that it was given on the way', async () => {
  const t = await signedIn(1, 2)
  const switching = t.chat().switchAccount(1)
  await t.clock.pass(100)
  expect(await renewToken(1, 'token-1', 'anew')).toBe(true)
  await t.finish(switching)
  expect(where(t)).toEqual(['signedIn', 1, 'anew'])
})

it('adds an account behind a way back, up to five', async () => {
  const t = await signedIn(1, 2, 3, 4)
  expect(await t.finish(t.chat().beginAddAccount())).toBe(true)
  expect([where(t), useAccounts.getState().returnTo]).toEqual([['signedOut', null, null], 4])
  await t.signIn(aUser({ id: 5 }))
  expect(await t.finish(t.chat().beginAddAccount())).toBe(false)
  await expect(t.signIn(aUser({ id: 6 }))).rejects.toThrow(AccountsFullError)
  expect(where(t)).toEqual(['signedIn', 5, 'token-5'])
})

it('keeps an account at its gate offline', async () => {
  const t = testChat()
  await t.signIn(aUser({ id: 1, awaitingApproval: true }))
  expect(t.requests).toEqual([])
  t.chat().applyUser(aUser({ id: 1 }))
  t.chat().goOnline()
  expect(t.requests).toEqual(['list'])
})
