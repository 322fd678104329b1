import { expect, test, vi } from 'vitest'
import { mentionCache } from './mentionCache'

test('a value is served for a minute after it came, and everyone shares a request', async () => {
  const cache = mentionCache<string>()
  let now = 0
  const clock = () => now
  const fetch = vi.fn(async () => {
    now += 500
    return 'people'
  })
  const load = () => cache.load('7:12', fetch, clock)
  expect(await Promise.all([load(), load()])).toEqual(['people', 'people'])
  now = 500 + 59_999
  await load()
  expect(fetch).toHaveBeenCalledTimes(1)
  now += 1
  await load()
  expect(fetch).toHaveBeenCalledTimes(2)
  await cache.load('7:13', fetch, clock)
  expect(fetch).toHaveBeenCalledTimes(3)
})

test('a failure is not kept', async () => {
  const cache = mentionCache<string>()
  await expect(cache.load('a', () => Promise.reject(new Error('offline')), Date.now)).rejects.toThrow(
    'offline',
  )
  expect(await cache.load('a', async () => 'people', Date.now)).toBe('people')
})
