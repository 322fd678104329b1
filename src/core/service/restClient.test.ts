import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { deviceTrustNote, rememberDeviceTrust } from '@/core/device/deviceTrust'
import { bringToFront, dropToken, getAuthToken, holdToken, tokenOf } from '@/core/session/accountTokens'
import { newSession, SessionOver } from '@/core/session/sessionGuard'
import { BANNED_TEXT } from '@/core/session/signOutRules'
import { ApiError } from './apiError'
import { askAgain } from './http'
import {
  meWith,
  passwordWithToken,
  sendOp,
  setAccountGateHandler,
  setTokenRenewedHandler,
  setUnauthorizedHandler,
} from './restClient'

interface Sent {
  url: string
  init: RequestInit
  respond: (response: Response) => void
  answer: (status: number, body?: unknown) => void
}

const sent: Sent[] = []
const unauthorized = vi.fn()
const gated = vi.fn()
const renewed = vi.fn()

setUnauthorizedHandler(unauthorized)
setAccountGateHandler(gated)
setTokenRenewedHandler(renewed)

beforeEach(() => {
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => {
    return new Promise<Response>((respond, reject) => {
      init.signal?.addEventListener('abort', () => reject(new Error('aborted')))
      const answer = (status: number, body: unknown = '') =>
        respond(new Response(typeof body === 'string' ? body : JSON.stringify(body), { status }))
      sent.push({ url, init, respond, answer })
    })
  })
})

afterEach(() => {
  // A request without an answer would fail half a minute later, in whatever test runs by then.
  for (const { answer } of sent) answer(200)
  sent.length = 0
  bringToFront(null)
  vi.clearAllMocks()
  vi.useRealTimers()
})

function enter(token: string, userId: number): void {
  holdToken(userId, token)
  bringToFront(userId)
}

async function lastSent(count = 1): Promise<Sent> {
  await vi.waitFor(() => expect(sent).toHaveLength(count))
  return sent[count - 1] as Sent
}

const failure = (request: Promise<unknown>) =>
  request.then(
    () => expect.fail('should have failed'),
    (error: unknown) => error as ApiError,
  )

const headersOf = (request: Sent) => request.init.headers as Record<string, string>
const bodyOf = (request: Sent) => JSON.parse(String(request.init.body))

test.each([
  [400, { error: 'نه', code: 'otp_wait', retryAfterS: '30' }, 'نه', 'otp_wait', 30],
  [400, { error: '', code: 7, retryAfterS: -1 }, 'HTTP 400', null, null],
  [500, '<html>oops</html>', 'HTTP 500', null, null],
  [502, '', 'HTTP 502', null, null],
  [404, '[1]', 'HTTP 404', null, null],
])('a refusal %i %j', async (status, body, message, code, retryAfterS) => {
  const failed = failure(sendOp('GET', '/chats'))
  ;(await lastSent()).answer(status, body)
  expect(await failed).toMatchObject({ message, status, code, retryAfterS })
})

test('an empty answer is a success, a page in place of the service is none', async () => {
  const empty = sendOp('DELETE', '/chats/1')
  ;(await lastSent()).answer(200)
  expect(await empty).toBeNull()
  const page = failure(sendOp('POST', '/chats/1/leave'))
  ;(await lastSent(2)).answer(200, '<html>Pay for the wifi</html>')
  expect(await page).toMatchObject({ message: 'network', status: 0 })
})

test('a request without an answer ends after half a minute', async () => {
  vi.useFakeTimers()
  const failed = failure(sendOp('GET', '/chats'))
  await vi.advanceTimersByTimeAsync(29_000)
  expect(sent[0]?.init.signal?.aborted).toBe(false)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await failed).toMatchObject({ message: 'network', status: 0 })
})

test('after a lost line a question is asked again, and an order is not', async () => {
  const list = sendOp('GET', '/chats')
  const order = sendOp('POST', '/chats/1/leave')
  const leaving = await lastSent(2)
  askAgain()
  ;(await lastSent(3)).answer(200, [7])
  expect(await list).toEqual([7])
  expect(sent.map(({ init }) => init.method)).toEqual(['GET', 'POST', 'GET'])
  leaving.answer(200, {})
  await order
})

test('what may renew the token is waited for, however the line and the session change', async () => {
  enter('mine', 7)
  const asking = [sendOp('GET', '/auth/me'), sendOp('GET', '/auth/username')]
  const [first] = [await lastSent(2), sendOp('GET', '/auth/2fa').catch(() => {}), await lastSent(3)]
  askAgain()
  await lastSent(4)
  newSession()
  expect(sent.map(({ url, init }) => [url.split('/').at(-1), init.signal?.aborted])).toEqual([
    ['me', false],
    ['username', false],
    ['2fa', true],
    ['2fa', true],
  ])
  first.answer(200, { id: 7, token: 'anew' })
  sent[0]?.answer(200, { id: 7 })
  await Promise.all(asking)
  expect(tokenOf(7)).toBe('anew')
})

/** An answer whose text comes in parts; what is given up ends as on a phone, with the parts that came. */
function slowAnswer(request: Sent, length: number): void {
  const text = JSON.stringify(Array(length).fill(7))
  const whole = new Promise<string>((resolve) => {
    setTimeout(() => resolve(text), length * 1000)
    request.init.signal?.addEventListener('abort', () => resolve(text.slice(0, 5)))
  })
  request.respond({ status: 200, ok: true, headers: new Headers(), text: () => whole } as Response)
}

test('an answer that has begun may take its time, but not for ever', async () => {
  vi.useFakeTimers()
  const slow = sendOp('GET', '/chats')
  slowAnswer(sent[0]!, 170)
  await vi.advanceTimersByTimeAsync(170_000)
  expect(await slow).toHaveLength(170)
  const endless = failure(sendOp('GET', '/chats'))
  slowAnswer(sent[1]!, 999)
  await vi.advanceTimersByTimeAsync(180_000)
  expect(await endless).toMatchObject({ message: 'network', status: 0 })
})

test('half an answer is none: after a lost line it is asked for again', async () => {
  const list = sendOp('GET', '/chats')
  slowAnswer(await lastSent(), 9)
  await Promise.resolve()
  askAgain()
  ;(await lastSent(2)).answer(200, [7])
  expect(await list).toEqual([7])
})

test.each([
  ['401', 401, {}, 1, 0],
  ['the ban text, even with a gate', 403, { error: BANNED_TEXT, code: 'contact_required' }, 1, 0],
  ['a gate code', 403, { error: 'x', code: 'contact_required' }, 0, 1],
  ['401 of a proxy', 401, '<html>Who are you?</html>', 0, 0],
  ['any other 403', 403, { error: 'x', code: 'missing_permission' }, 0, 0],
])('%s reaches its hook only for the token of now', async (_, status, body, signOuts, gates) => {
  enter('mine', 1)
  const own = failure(sendOp('GET', '/chats'))
  ;(await lastSent()).answer(status, body)
  await own
  expect([unauthorized.mock.calls.length, gated.mock.calls.length]).toEqual([signOuts, gates])

  const stale = failure(sendOp('GET', '/chats'))
  const request = await lastSent(2)
  enter('another', 2)
  request.answer(status, body)
  await stale
  expect([unauthorized.mock.calls.length, gated.mock.calls.length]).toEqual([signOuts, gates])
})

test('a refusal while signed out calls no hook', async () => {
  const failed = failure(sendOp('POST', '/auth/login', {}))
  ;(await lastSent()).answer(401, { error: 'no' })
  await failed
  expect(unauthorized).not.toHaveBeenCalled()
})

test.each([
  ['a password being saved', () => sendOp('PUT', '/auth/profile', {}, { changesToken: true })],
  ['any renewal under way', () => sendOp('GET', '/auth/me')],
])(
  'a refusal of the old token waits for %s, and what was refused is asked with the new one',
  async (_, renew) => {
    enter('old', 7)
    const saving = renew()
    const save = await lastSent()
    const loading = sendOp('GET', '/chats')
    ;(await lastSent(2)).answer(401)
    await new Promise((done) => setTimeout(done, 5))
    save.answer(200, { id: 7, token: 'new' })
    await saving
    const again = await lastSent(3)
    expect(headersOf(again).Authorization).toBe('Bearer new')
    again.answer(200, [7])
    expect(await loading).toEqual([7])
    expect(unauthorized).not.toHaveBeenCalled()
    expect(getAuthToken()).toBe('new')
    expect(renewed).toHaveBeenCalledOnce()
  },
)

test('who deletes their account is not told of a sign-out before the answer', async () => {
  enter('mine', 7)
  const removing = sendOp('POST', '/auth/account/delete', {})
  const removal = await lastSent()
  const loading = failure(sendOp('GET', '/chats'))
  ;(await lastSent(2)).answer(401)
  await new Promise((done) => setTimeout(done, 5))
  expect(unauthorized).not.toHaveBeenCalled()
  removal.answer(200, {})
  await Promise.all([removing, loading])
})

test('the refusals of an ended session do not wait for each other', async () => {
  enter('mine', 7)
  const refusals = ['/auth/me', '/auth/username', '/chats'].map((path) => failure(sendOp('GET', path)))
  await lastSent(3)
  for (const request of sent) request.answer(401)
  await Promise.all(refusals)
  expect(unauthorized).toHaveBeenCalled()
})

test('two renewals that cross: the saved password wins, a stale answer loses', async () => {
  enter('old', 7)
  const saving = sendOp('PUT', '/auth/profile', { newPassword: 'x' }, { changesToken: true })
  const save = await lastSent()
  const asking = sendOp('GET', '/auth/me')
  ;(await lastSent(2)).answer(200, { id: 7, token: 'renewed' })
  await asking
  expect(getAuthToken()).toBe('renewed')
  const late = sendOp('GET', '/auth/me')
  const stale = await lastSent(3)
  save.answer(200, { id: 7, token: 'saved' })
  await saving
  stale.answer(200, { id: 7, token: 'too late' })
  await late
  expect(getAuthToken()).toBe('saved')
})

test('the token of a sign-in answer is not adopted here', async () => {
  const signingIn = sendOp('POST', '/auth/login', { identifier: 'a' })
  ;(await lastSent()).answer(200, { token: 'fresh', user: { id: 3 }, deviceTrust: 'note of three' })
  await signingIn
  expect(getAuthToken()).toBeNull()
  expect(await deviceTrustNote(3)).toBe('note of three')
})

test('trust notes go with sign-ins and with requests about the account only', async () => {
  await rememberDeviceTrust(7, 'seven')
  void sendOp('POST', '/auth/login', { identifier: 'a' })
  expect(bodyOf(await lastSent()).deviceTrust).toContain('seven')
  enter('mine', 7)
  void sendOp('GET', '/auth/username')
  expect(headersOf(await lastSent(2))['X-Tavik-Device']).toBe('seven')
  sendOp('GET', '/auth/username-available?u=a').catch(() => {})
  expect(headersOf(await lastSent(3))).not.toHaveProperty('X-Tavik-Device')
})

test('asking for a held account touches nothing of the one in front', async () => {
  holdToken(2, 'held')
  enter('front', 1)
  const refused = meWith('held', 2)
  ;(await lastSent()).answer(401)
  expect(await refused).toEqual({ status: 401, refused: true, data: null })
  const fine = meWith('held', 2)
  ;(await lastSent(2)).answer(200, { id: 2, token: 'held anew' })
  expect((await fine).data).toEqual({ id: 2, token: 'held anew' })
  expect(headersOf(await lastSent(2)).Authorization).toBe('Bearer held')
  expect([getAuthToken(), unauthorized.mock.calls.length]).toEqual(['front', 0])

  vi.useFakeTimers()
  const silent = meWith('held anew', 2)
  await vi.advanceTimersByTimeAsync(12_000)
  expect(await silent).toEqual({ status: 0, refused: false, data: null })
  sent[2]?.answer(200, { id: 2, token: 'late' })
  await vi.waitFor(() => expect(tokenOf(2)).toBe('late'))
})

test('a new token goes to the account that asked, wherever it is by then', async () => {
  enter('one', 1)
  const asking = sendOp('GET', '/auth/me')
  const request = await lastSent()
  enter('two', 2)
  request.answer(200, { id: 1, token: 'one anew' })
  await asking
  const renewing = meWith('two', 2)
  const held = await lastSent(2)
  enter('one anew', 1)
  held.answer(200, { id: 2, token: 'two anew' })
  await renewing
  expect([tokenOf(1), tokenOf(2)]).toEqual(['one anew', 'two anew'])

  const late = sendOp('GET', '/auth/me')
  const last = await lastSent(3)
  bringToFront(null)
  dropToken(1)
  last.answer(200, { id: 1, token: 'of nobody' })
  await late
  expect(tokenOf(1)).toBeNull()
})

test('a fresh session gets its password before it is entered', async () => {
  const saving = passwordWithToken('fresh', 5, 'secret')
  ;(await lastSent()).answer(200, { id: 5, token: 'next' })
  expect(await saving).toMatchObject({ token: 'next' })
  const refused = failure(passwordWithToken('fresh', 5, 'a'))
  ;(await lastSent(2)).answer(400, { error: 'کوتاه', code: 'password_short' })
  expect(await refused).toBeInstanceOf(ApiError)
  expect(getAuthToken()).toBeNull()
})

test.each([
  ['an answer', (request: Sent) => request.answer(200, [])],
  ['a refusal', (request: Sent) => request.answer(403, { error: 'no' })],
  ['silence', () => vi.advanceTimersByTimeAsync(30_000)],
])('%s for the session before reaches nobody', async (_, end) => {
  vi.useFakeTimers()
  const asking = failure(sendOp('GET', '/chats'))
  newSession()
  await end(sent[0] as Sent)
  expect(await asking).toBeInstanceOf(SessionOver)
})

test('what the service says of an account reaches the one that asked, in front or not', async () => {
  const saving = sendOp('PUT', '/auth/profile', { bio: 'new' })
  newSession()
  ;(await lastSent()).answer(200, { id: 1, bio: 'new' })
  expect(await saving).toMatchObject({ bio: 'new' })
})

test('a request can speak for an account that has left the front', async () => {
  enter('one', 1)
  enter('two', 2)
  const saving = sendOp('PUT', '/auth/profile', { bio: 'new' }, { userId: 1 })
  const request = await lastSent()
  expect(headersOf(request).Authorization).toBe('Bearer one')
  request.answer(200, { id: 1, token: 'one anew' })
  await saving
  const refused = failure(sendOp('PUT', '/auth/profile', { bio: 'new' }, { userId: 1 }))
  ;(await lastSent(2)).answer(403, { error: 'x', code: 'contact_required' })
  await refused
  expect([tokenOf(1), getAuthToken(), gated.mock.calls.length]).toEqual(['one anew', 'two', 0])
})
