import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AndroidRelease } from '@/core/protocol'
import {
  bannerShown,
  checkDue,
  DISMISS_MS,
  offerUrl,
  parseDismissed,
  parseRelease,
  PLAY_INSTALLER,
  updateOffer,
} from './updateRules'

const release: AndroidRelease = {
  version: '3.2.0',
  versionCode: 120,
  apk: '/desktop/android/app-1.apk',
  play: false,
}
const offer = { kind: 'apk' as const, release }
const MINUTE = 60_000

test('a release must be whole', () => {
  const tagged = { ...release, apk: '/desktop/android/app-1.apk?v=2.0.1', play: 'yes', more: 1 }
  expect(parseRelease(tagged)).toEqual({ ...release, apk: tagged.apk })
  const bad = [
    { version: '3.2' },
    { versionCode: 2_147_483_648 },
    { versionCode: '120' },
    { apk: '/desktop/android/a/b.apk' },
    { apk: 'https://elsewhere.test/a.apk' },
  ]
  for (const part of bad) expect(parseRelease({ ...release, ...part })).toBeNull()
  for (const reply of [null, [], 'html', 7]) expect(parseRelease(reply)).toBeNull()
})

test.each([
  ['another installer', 119, 'other', true, 'apk'],
  ['no installer', 119, null, false, 'apk'],
  ['Play, released there', 119, PLAY_INSTALLER, true, 'play'],
  ['Play, not released there', 119, PLAY_INSTALLER, false, undefined],
  ['the same version', 120, null, false, undefined],
  ['no version code', null, null, false, undefined],
])('%s', (_, currentCode, installer, play, kind) => {
  expect(updateOffer({ currentCode, installer, release: { ...release, play } })?.kind).toBe(kind)
})

test('a failure is followed up sooner than a success', () => {
  const at = 1_000_000_000
  expect(checkDue(null, at, null)).toBe(true)
  expect(checkDue(at, at + 359 * MINUTE, null)).toBe(false)
  expect(checkDue(at, at + 360 * MINUTE, null)).toBe(true)
  expect(checkDue(at - MINUTE, at + 3 * MINUTE, at)).toBe(false)
  expect(checkDue(at - MINUTE, at + 5 * MINUTE, at)).toBe(true)
  expect(checkDue(at, at - MINUTE, null)).toBe(true)
})

test('a dismissal hides its own version for three days', () => {
  const dismissed = { code: 120, at: 5000 }
  expect(bannerShown(offer, dismissed, 5000 + DISMISS_MS - 1)).toBe(false)
  expect(bannerShown(offer, dismissed, 5000 + DISMISS_MS)).toBe(true)
  expect(bannerShown(offer, dismissed, 4000)).toBe(true)
  expect(bannerShown(offer, { code: 119, at: 5000 }, 5001)).toBe(true)
  expect(bannerShown(null, null, 0)).toBe(false)
  for (const text of [null, '', '{', '[]', '{"code":1.5,"at":1}', '{"code":1}'])
    expect(parseDismissed(text)).toBeNull()
})

test('offers lead to the store or to the file', () => {
  expect(offerUrl(offer, 'https://a.test/', 'x.y')).toBe('https://a.test/desktop/android/app-1.apk')
  expect(offerUrl({ kind: 'play', release }, 'https://a.test', 'x.y')).toBe('market://details?id=x.y')
})

const open = vi.hoisted(() => vi.fn())
vi.mock('@/platform/otherApps/links', () => ({ links: { open } }))
vi.mock('@/platform/device/buildInfo', () => ({
  buildInfo: { versionCode: 57, applicationId: 'a.b', serverUrl: '', installSource: null },
}))
const ask = vi.fn<() => Promise<Response>>()

beforeEach(() => {
  vi.resetModules()
  vi.useFakeTimers()
  localStorage.clear()
  vi.stubGlobal('fetch', ask.mockReset())
})

afterEach(() => vi.useRealTimers())

test('a failed check is repeated, and a withdrawn release takes its offer along', async () => {
  const checks = await import('./updateChecks')
  ask.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(Response.json(release))
  checks.startUpdateChecks()
  await vi.advanceTimersByTimeAsync(8000)
  expect(ask).toHaveBeenCalledOnce()
  expect(checks.updateBannerShownNow()).toBe(false)
  await vi.advanceTimersByTimeAsync(5 * MINUTE)
  expect(checks.updateBannerShownNow()).toBe(true)
  ask.mockRejectedValueOnce(new Error('offline'))
  await checks.checkForUpdate()
  expect(checks.updateBannerShownNow()).toBe(true)
  ask.mockResolvedValueOnce(new Response('', { status: 404 }))
  await checks.checkForUpdate()
  expect(checks.useAppUpdate.getState().offer).toBeNull()
})

test('a dismissal outlives the run', async () => {
  const first = await import('./updateChecks')
  first.useAppUpdate.setState({ offer })
  first.dismissUpdate()
  expect(first.updateBannerShownNow()).toBe(false)
  vi.resetModules()
  const second = await import('./updateChecks')
  second.useAppUpdate.setState({ offer })
  expect(second.updateBannerShownNow()).toBe(false)
})

test('without the store app its web page opens', async () => {
  const { openUpdate, useAppUpdate } = await import('./updateChecks')
  expect(await openUpdate()).toBe(false)
  open.mockRejectedValueOnce(new Error('no app')).mockResolvedValueOnce(undefined)
  useAppUpdate.setState({ offer: { kind: 'play', release } })
  expect(await openUpdate()).toBe(true)
  expect(open.mock.calls).toEqual([
    ['market://details?id=a.b'],
    ['https://play.google.com/store/apps/details?id=a.b'],
  ])
  open.mockRejectedValueOnce(new Error('no app'))
  useAppUpdate.setState({ offer })
  expect(await openUpdate()).toBe(false)
})
