import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useCall } from '@/calls/callStore'
import { connect, signIn, signOut, socket, tell } from '@/messaging/testService'
import { vibrator } from '@/platform/device/vibrator'
import { cleanPokeText, pokeFailureKey } from './pokeRules'
import { sendPoke, usePokes } from './pokes'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

const cards = () => usePokes.getState().cards
const poke = (id: number, at: number, text = '') =>
  tell('call:poked', { from: { id, name: `U${id}`, avatar: null }, at, text })

beforeEach(() => {
  vi.useFakeTimers()
  signIn()
})

afterEach(() => {
  signOut()
  useCall.setState({ phase: 'idle', call: null, participants: [] })
  vi.useRealTimers()
})

it('keeps one card for each of the last four senders', () => {
  for (const id of [2, 3, 4, 5, 6, 1]) poke(id, id, `line ${id}`)
  expect(cards().map(({ fromId }) => fromId)).toEqual([3, 4, 5, 6])
  poke(4, 9)
  expect(cards().at(-1)).toMatchObject({ key: '4:9', count: 2, text: 'line 4' })
  usePokes.getState().dismiss('4:9')
  expect(cards()).toHaveLength(3)
  signOut()
  expect(cards()).toEqual([])
})

it('nudges once for pokes that come together', async () => {
  const vibrate = vi.spyOn(vibrator, 'vibrate')
  await vi.advanceTimersByTimeAsync(1000)
  poke(2, 1)
  poke(3, 1)
  await vi.advanceTimersByTimeAsync(899)
  expect(vibrate).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1)
  poke(2, 2)
  expect(vibrate).toHaveBeenCalledTimes(3)
})

it('pokes only who is in the call, and tells why it failed', async () => {
  connect()
  const answers = vi.fn()
  Object.assign(socket, { timeout: () => ({ emitWithAck: answers }) })
  const participants = [{ userId: 1 }, { userId: 2 }, { userId: 3, ringing: true }] as never
  useCall.setState({ phase: 'active', call: { scope: 'conv', id: 7 } as never, participants })
  for (const id of [1, 3, 4]) expect((await sendPoke(id, 'hi')).error).toBe('not_in_call')
  expect(answers).not.toHaveBeenCalled()

  answers
    .mockResolvedValueOnce({ ok: true })
    .mockResolvedValueOnce('?')
    .mockRejectedValueOnce(new Error('late'))
  const results = [await sendPoke(2, ' hi\n'), await sendPoke(2, ''), await sendPoke(2, '')]
  expect(results).toEqual([{ ok: true }, { ok: false }, { ok: false, error: 'timeout' }])
  expect(answers).toHaveBeenCalledWith('call:poke', { scope: 'conv', id: 7, userId: 2, text: 'hi' })
  expect([pokeFailureKey({ ok: false, error: 'rate' }), pokeFailureKey({ ok: false })]).toEqual([
    'poke.rate',
    'poke.failed',
  ])
})

it('cleans a line to a hundred characters', () => {
  expect(cleanPokeText(' a\n\t\u202eb  c ')).toBe('a b c')
  expect(cleanPokeText('😀'.repeat(150))).toBe('😀'.repeat(100))
})
