import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useAuthOptions } from './authOptions'

const authOptions = vi.hoisted(() => vi.fn())
vi.mock('@/core/service/api', () => ({ api: { authOptions } }))

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('settles on the fallback after two tries, and keeps later what it once learnt', async () => {
  authOptions.mockRejectedValue(new Error('offline'))
  const first = useAuthOptions.getState().refresh()
  await vi.advanceTimersByTimeAsync(1499)
  void useAuthOptions.getState().refresh()
  expect(authOptions).toHaveBeenCalledTimes(1)
  expect(useAuthOptions.getState().loaded).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  await first
  expect(authOptions).toHaveBeenCalledTimes(2)
  expect(useAuthOptions.getState()).toMatchObject({ loaded: true, options: { sms: false } })

  authOptions.mockResolvedValueOnce({ sms: true })
  await useAuthOptions.getState().refresh()
  const offline = useAuthOptions.getState().refresh()
  await vi.advanceTimersByTimeAsync(1500)
  await offline
  expect(useAuthOptions.getState().options).toEqual({ sms: true, email: false, phoneSignupRequired: false })
})
