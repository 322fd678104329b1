import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  clampVadDb,
  DEFAULT_PREFS,
  migratePrefs,
  type Prefs,
  serializePrefs,
  startsOnSpeaker,
} from './prefsRules'

const FILE = 'tavik-prefs.json'
const microphone = vi.hoisted(() => ({ setVadThreshold: vi.fn(), setProcessing: vi.fn() }))
vi.mock('@/platform/sound/callSound', () => ({ callSound: microphone }))

test.each<[unknown, Partial<Prefs>]>([
  [
    { chatScale: 200, vadThresholdDb: '-90', density: 'wide', voiceRate: 1.25 },
    { chatScale: 130, vadThresholdDb: -70 },
  ],
  [{ messageSound: 'false', callSounds: 0, logoSound: false, unknown: 1 }, { logoSound: false }],
  [{ chatScale: null, vadThresholdDb: null }, {}],
  [[false], {}],
  ['text', {}],
])('%j becomes valid', (raw, changed) => {
  expect(migratePrefs(raw)).toEqual({ ...DEFAULT_PREFS, ...changed })
})

test.each([
  [null, -45],
  ['', -45],
  ['loud', -45],
  [-44.6, -45],
  [-44.5, -44],
  [-19, -20],
])('threshold %j is %i', (value, db) => {
  expect(clampVadDb(value)).toBe(db)
})

test('the file holds what differs', () => {
  expect(serializePrefs({ ...DEFAULT_PREFS })).toBe('{}')
  expect(serializePrefs({ ...DEFAULT_PREFS, voiceRate: 2, callSounds: false })).toBe(
    '{"callSounds":false,"voiceRate":2}',
  )
})

test('only a call between two people may start at the ear', () => {
  const quiet = { ...DEFAULT_PREFS, speakerDefault: false }
  expect(startsOnSpeaker({ scope: 'channel' }, quiet)).toBe(true)
  expect(startsOnSpeaker({ scope: 'conv', isGroup: true }, quiet)).toBe(true)
  expect(startsOnSpeaker({ scope: 'conv', isGroup: false }, quiet)).toBe(false)
})

beforeEach(() => {
  vi.resetModules()
  vi.useFakeTimers()
  localStorage.clear()
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('quick changes are written once, and come back at the next start', async () => {
  localStorage.setItem(FILE, '{damaged')
  const first = await import('./prefs')
  expect(first.getPrefs()).toEqual(DEFAULT_PREFS)
  first.setPrefs({ density: 'compact' })
  vi.advanceTimersByTime(300)
  first.setPrefs({ chatScale: 115 })
  vi.advanceTimersByTime(399)
  expect(localStorage.getItem(FILE)).toBe('{damaged')
  vi.advanceTimersByTime(1)
  vi.resetModules()
  const second = await import('./prefs')
  expect(second.getPrefs()).toMatchObject({ density: 'compact', chatScale: 115 })
})

test('what two windows change at once is kept, and shown in both', async () => {
  const window = new EventTarget()
  vi.stubGlobal('window', window)
  const { getPrefs, setPrefs } = await import('./prefs')
  setPrefs({ density: 'compact' })
  localStorage.setItem(FILE, '{"chatScale":115}')
  const both = { density: 'compact', chatScale: 115 }
  window.dispatchEvent(Object.assign(new Event('storage'), { key: FILE }))
  expect(getPrefs()).toMatchObject(both)
  vi.advanceTimersByTime(400)
  expect(JSON.parse(localStorage.getItem(FILE)!)).toEqual(both)
})

test('the microphone hears of its own settings only', async () => {
  const { setPrefs } = await import('./prefs')
  vi.advanceTimersByTime(0)
  microphone.setProcessing.mockClear()
  setPrefs({ density: 'compact' })
  expect(microphone.setProcessing).not.toHaveBeenCalled()
  setPrefs({ noiseSuppression: false })
  expect(microphone.setProcessing).toHaveBeenCalledExactlyOnceWith(true, false, true)
  expect(microphone.setVadThreshold).toHaveBeenLastCalledWith(-45)
})
