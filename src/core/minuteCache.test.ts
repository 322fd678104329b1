import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { minuteCache } from './minuteCache'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a value is served for a minute after it came, and everyone shares a request', async () => {
  const cache = minuteCache<string, string>()
  const fetch = vi.fn(async () => {
    await vi.advanceTimersByTimeAsync(500)
    return 'people'
  })
  const load = () => cache.load('7:12', fetch)
  expect(await Promise.all([load(), load()])).toEqual(['people', 'people'])
  vi.advanceTimersByTime(59_999)
  await load()
  expect(fetch).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(1)
  await load()
  expect(fetch).toHaveBeenCalledTimes(2)
  await cache.load('7:13', fetch)
  expect(fetch).toHaveBeenCalledTimes(3)
})

test('a failure is not kept', async () => {
  const cache = minuteCache<string, string>()
  await expect(cache.load('a', () => Promise.reject(new Error('offline')))).rejects.toThrow('offline')
  expect(await cache.load('a', async () => 'people')).toBe('people')
})
