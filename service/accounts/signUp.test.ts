/*
 * Runs the phone signup over HTTP against a live test service, with no open places left. The same
 * number is confirmed twice, before and after an invitation, and only the second ticket leads to
 * an account.
 */
import { beforeEach, expect, it } from 'vitest'
import { TestDevice } from '../testDevice'
import { service } from '../testLive'

// The tests share one service, so options and accounts set by one must not reach the next.
beforeEach(() => service.control.reset())

const NUMBER = '+989127000001'

/**
 * Ignores the HTTP status, so a refusal comes back as a body whose `code` can be matched.
 */
async function post(path: string, body: object) {
  const response = await fetch(`${service.url}/api${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  })
  return (await response.json()) as Record<string, unknown>
}

async function confirmNumber() {
  const { challengeId } = await post('/auth/phone/start', { phone: '0912 700 0001' })
  // The number was typed in local form with spaces, but the code is looked up under its full form.
  return post('/auth/phone/verify', { challengeId, code: service.control.lastCode({ phone: NUMBER }) })
}

it('takes only invited numbers once the open places are gone', async () => {
  service.control.setOptions({ sms: true, signup: { limit: 10, remaining: 0, invitesOnly: false } })
  const ticket = await confirmNumber()
  expect(ticket).toMatchObject({ canCreate: false, phone: '09127000001' })
  const wish = { username: 'negar', password: 'sabz-abi-7', signupTicket: ticket.signupTicket }
  expect(await post('/auth/register', wish)).toMatchObject({ code: 'invite_required' })

  await new TestDevice(service, 'sara').rest('POST /invites', { phone: NUMBER })
  // Confirmed again because `canCreate` and the inviter are worked out when the number is
  // verified.
  const invited = await confirmNumber()
  expect(invited).toMatchObject({ canCreate: true, invitedBy: { username: 'sara' } })
  const session = await post('/auth/register', { ...wish, signupTicket: invited.signupTicket })
  expect(session).toMatchObject({ user: { username: 'negar', phone: NUMBER } })
})
