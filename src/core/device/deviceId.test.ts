import { beforeEach, expect, test, vi } from 'vitest'

const FILE = 'tavik-device.json'

beforeEach(() => {
  vi.resetModules()
  localStorage.clear()
})

async function idOfNewRun(): Promise<string> {
  vi.resetModules()
  return (await import('./deviceId')).getDeviceId()
}

test('an id once made stays with the device', async () => {
  const first = await idOfNewRun()
  expect(first).toMatch(/^[A-Za-z0-9_-]{32}$/)
  expect(await idOfNewRun()).toBe(first)
})

test.each([
  `{"id":"${'b'.repeat(65)}"}`,
  '{"id":"15-characters--"}',
  '{"id":"has.a.dot.in.the.middle"}',
  '[',
  'null',
  '7',
])('a damaged file gives a new id: %s', async (text) => {
  localStorage.setItem(FILE, text)
  const id = await idOfNewRun()
  expect(id).toHaveLength(32)
  expect(JSON.parse(localStorage.getItem(FILE) ?? '')).toEqual({ id })
})
