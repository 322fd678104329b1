import { beforeEach, expect, it } from 'vitest'
import type { Session } from '@/core/protocol'
import { PASSWORD } from '../seed/people'
import { TestDevice } from '../testDevice'
import { service } from '../testLive'
import { SIGN_IN_NEEDED, TOKEN_INVALID } from './sessions'

beforeEach(() => service.control.reset())

async function post<T = Record<string, unknown>>(
  path: string,
  body: object,
): Promise<{ status: number; body: T }> {
  const response = await fetch(`${service.url}/api${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  })
  return { status: response.status, body: (await response.json()) as T }
}

it.each([
  ['kaveh', 'password_change_required'],
  ['dara', 'approval_pending'],
  ['nika', 'contact_required'],
])('holds %s at the gate %s, with the account routes open', async (name, code) => {
  const device = new TestDevice(service, name)
  expect(await device.connect()).toBe(code)
  expect(await device.rest('GET /chats')).toMatchObject({ status: 403, body: { code } })
  expect((await device.rest('GET /auth/me')).status).toBe(200)
})

it('lifts the gate of a temporary password with a new one, and ends other sessions', async () => {
  const device = new TestDevice(service, 'kaveh')
  const other = new TestDevice(service, 'kaveh')
  const wrong = await device.rest('PUT /auth/profile', { currentPassword: 'nope', newPassword: 'sabz-abi-7' })
  expect(wrong).toMatchObject({ status: 400, body: { code: 'wrong_password' } })
  const right = await device.rest('PUT /auth/profile', {
    currentPassword: PASSWORD,
    newPassword: 'sabz-abi-7',
  })
  expect(right).toMatchObject({ status: 200, body: { mustChangePassword: false, token: expect.any(String) } })
  expect((await other.rest('GET /auth/me')).status).toBe(401)
  expect((await device.rest('GET /chats')).status).toBe(200)
  expect((await post('/auth/login', { identifier: 'kaveh', password: PASSWORD })).status).toBe(401)
})

it('ends a session everywhere at once', async () => {
  const device = new TestDevice(service, 'sara')
  await device.connect()
  service.control.endSessions({ user: 'sara' })
  await expect.poll(() => device.payloads('session:revoked')).toHaveLength(1)
  expect((await device.rest('GET /auth/me')).status).toBe(401)
  expect(await device.connect()).toBe(TOKEN_INVALID)
})

it('shuts a banned user out with the word that signs the app out', async () => {
  const device = new TestDevice(service, 'reza')
  await device.connect()
  service.control.ban({ user: 'reza' })
  await expect.poll(() => device.payloads('account:banned')).toHaveLength(1)
  const refused = { status: 403, body: { error: 'حساب شما مسدود شده است' } }
  expect(await device.rest('GET /auth/me')).toMatchObject(refused)
  expect(await post('/auth/login', { identifier: 'reza', password: PASSWORD })).toMatchObject(refused)
})

it('takes no request without a token', async () => {
  const response = await fetch(`${service.url}/api/chats`)
  expect([response.status, await response.json()]).toEqual([401, { error: SIGN_IN_NEEDED }])
})

it('asks for the second factor, and spends a recovery code once', async () => {
  const step = await post('/auth/login', { identifier: '@Parisa', password: PASSWORD })
  expect(step.body.code).toBe('two_factor_required')
  const ticket = step.body.twoFactorTicket
  const wrong = await post('/auth/2fa/login', { ticket, code: 'abcdef' })
  expect(wrong.body).toMatchObject({ code: 'two_factor_wrong', attemptsLeft: 4 })
  const session = await post<Session>('/auth/2fa/login', { ticket, recoveryCode: 'KHANEABRHA' })
  expect(session.body.user.username).toBe('parisa')

  const again = await post('/auth/login', { identifier: 'parisa', password: PASSWORD })
  const spent = { ticket: again.body.twoFactorTicket, recoveryCode: 'khane-abrha' }
  expect((await post('/auth/2fa/login', spent)).body.code).toBe('two_factor_wrong')
  const code = service.control.authenticatorCode({ user: 'parisa' })
  expect((await post('/auth/2fa/login', { ticket: again.body.twoFactorTicket, code })).status).toBe(200)
})

it.each([
  ['arash', 'account_disabled', 'reactivateTicket', '/auth/account/reactivate'],
  ['shirin', 'account_pending_deletion', 'restoreTicket', '/auth/account/restore'],
])('lets %s come back from %s', async (identifier, code, ticketName, route) => {
  const step = await post('/auth/login', { identifier, password: PASSWORD })
  expect(step.body.code).toBe(code)
  expect((await post<Session>(route, { ticket: step.body[ticketName] })).body.token).toEqual(
    expect.any(String),
  )
  expect((await post('/auth/login', { identifier, password: PASSWORD })).status).toBe(200)
})

it('keeps the old token good until the new one is used', async () => {
  service.control.setOptions({ tokenAgeMs: 8 * 86_400_000 })
  const device = new TestDevice(service, 'sara')
  // Its answer may be lost, and so may the next.
  await device.rest('GET /auth/me')
  await device.rest('GET /auth/me')
  service.control.setOptions({ tokenAgeMs: 0 })
  const renewed = (await device.rest<{ token: string }>('GET /auth/me')).body.token
  expect(renewed).not.toBe(device.token)
  expect((await device.rest('GET /chats')).status).toBe(200)
  const response = await fetch(`${service.url}/api/chats`, {
    headers: { authorization: `Bearer ${renewed}` },
  })
  expect(response.status).toBe(200)
  expect((await device.rest('GET /chats')).status).toBe(401)
})
