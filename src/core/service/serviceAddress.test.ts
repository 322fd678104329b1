import { beforeEach, expect, test, vi } from 'vitest'

const build = vi.hoisted(() => ({ serverUrl: '' }))
vi.mock('@/platform/device/buildInfo', () => ({ buildInfo: build }))

async function addresses(serverUrl: string) {
  build.serverUrl = serverUrl
  return import('./serviceAddress')
}

beforeEach(() => vi.resetModules())

test.each([
  ['', 'https://tavik.example', 'https://web.tavik.example'],
  ['https://WWW.tavik.example//', 'https://WWW.tavik.example', 'https://web.tavik.example'],
  ['http://tavik.example', 'http://tavik.example', 'http://tavik.example'],
  ['https://tavik.example:8443/', 'https://tavik.example:8443', 'https://tavik.example:8443'],
  ['http://127.0.0.1:4600/', 'http://127.0.0.1:4600', 'http://127.0.0.1:4600'],
])('build value "%s"', async (value, server, web) => {
  const { SERVER_URL, API_URL, WEB_URL } = await addresses(value)
  expect([SERVER_URL, API_URL, WEB_URL]).toEqual([server, `${server}/api`, web])
})

test('paths become addresses, addresses stay', async () => {
  const { absoluteUrl } = await addresses('http://a.test')
  expect(absoluteUrl('/uploads/a.png')).toBe('http://a.test/uploads/a.png')
  expect(absoluteUrl('uploads/a.png')).toBe('http://a.test/uploads/a.png')
  expect(absoluteUrl('HTTPS://b.test/a')).toBe('HTTPS://b.test/a')
  expect([absoluteUrl(''), absoluteUrl(null), absoluteUrl(undefined)]).toEqual([null, null, null])
  expect(absoluteUrl(7 as never)).toBeNull()
})
