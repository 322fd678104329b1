import { afterEach, expect, it, vi } from 'vitest'
import { hearServiceTime, serviceNow } from '@/core/serviceTime'
import { askAgain, exchange } from './http'

const HOUR = 3_600_000

afterEach(() => {
  hearServiceTime(Date.now(), Date.now())
  vi.unstubAllGlobals()
})

it.each([
  ['of an answer', '{}', HOUR],
  ['of no page that a hotel puts in its place', '<p>Welcome to our hotel</p>', 0],
])('takes the time %s', async (_name, body, learnt) => {
  const headers = { date: new Date(Date.now() + HOUR).toUTCString() }
  vi.stubGlobal('fetch', async () => new Response(body, { headers }))
  await exchange('GET', '/chats', { headers: {}, timeoutMs: 1000 })
  expect(Math.abs(serviceNow() - Date.now() - learnt)).toBeLessThan(2000)
})

it('asks again though a phone never gives the text of an answer that was given up', async () => {
  const answers = [{ headers: new Headers(), text: () => new Promise(() => {}) }, new Response('{"id":1}')]
  vi.stubGlobal('fetch', async () => {
    const answer = answers.shift()
    // The line comes back while the answer is on its way to the app.
    if (answers.length > 0) askAgain()
    return answer
  })
  const until = new AbortController().signal
  expect(await exchange('GET', '/chats', { headers: {}, timeoutMs: 1000, until })).toMatchObject({
    body: { id: 1 },
  })
})
