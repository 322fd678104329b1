import { expect, it } from 'vitest'
import { files } from '@/platform/storage/files'
import { useCallPrefs } from './callPrefs'
import { parsePrefs } from './callPrefsRules'

it('keeps only volumes that are not normal', () => {
  const { setVolume } = useCallPrefs.getState()
  setVolume(2, 250)
  setVolume(3, 0)
  setVolume(4, 50)
  setVolume(4, NaN)
  expect(useCallPrefs.getState().volumes).toEqual({ 2: 200, 3: 0 })
  expect(parsePrefs(files.read('tavik-call-prefs.json'))).toEqual({ volumes: { 2: 200, 3: 0 }, sbMuted: {} })
})

it.each([
  [
    '{"volumes":{"0":50,"x":50,"5":100,"6":"50","7":49.6},"sbMuted":{"8":1,"9":true}}',
    { 7: 50 },
    { 9: true },
  ],
  ['[1]', {}, {}],
  ['nonsense', {}, {}],
])('reads of a file only what makes sense: %s', (text, volumes, sbMuted) => {
  expect(parsePrefs(text)).toEqual({ volumes, sbMuted })
})
