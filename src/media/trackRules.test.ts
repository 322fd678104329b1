import { beforeEach, expect, it } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import {
  audioKindOf,
  formatRate,
  formatTrackTime,
  nextRate,
  seekTarget,
  titleFromFileName,
  trackLabels,
} from './trackRules'

beforeEach(() => useLangStore.setState({ lang: 'en' }))

it.each([
  ['file', 'voice-123.m4a', 'voice'],
  ['file', 'Voice-notes.pdf', 'voice'],
  ['file', 'song.M4A', 'music'],
  ['file', 'clip.ogg', 'voice'],
  ['file', 'notes.pdf', null],
  ['file', '.mp3', null],
  ['file', null, null],
  ['audio', null, 'music'],
  ['voice', 'x.pdf', 'voice'],
  ['text', 'a.mp3', null],
] as const)('a %s named %s is %s', (type, fileName, kind) => {
  expect(audioKindOf({ type, fileName, isDeleted: false })).toBe(kind)
  expect(audioKindOf({ type, fileName, isDeleted: true })).toBeNull()
})

it.each([
  ['My_Song__Live.mp3', 'My Song Live'],
  ['archive.backup', 'archive.backup'],
  ['_.mp3', '_.mp3'],
  ['.mp3', '.mp3'],
  [null, ''],
])('makes a title of %s', (name, title) => expect(titleFromFileName(name)).toBe(title))

it('prefers what a music file tells about itself', () => {
  const track = { kind: 'music' as const, senderName: 'Sara', fileName: 'a.mp3' }
  expect(trackLabels(track, { title: 'Sky', artist: 'Mina' })).toEqual({ title: 'Sky', artist: 'Mina' })
  expect(trackLabels(track)).toEqual({ title: 'a', artist: '' })
  expect(trackLabels({ ...track, kind: 'voice' })).toEqual({ title: 'Sara', artist: 'Voice message' })
})

it('writes times and rates', () => {
  expect([NaN, 59.99, 3600, 3725].map(formatTrackTime)).toEqual(['0:00', '0:59', '1:00:00', '1:02:05'])
  expect([1, 1.5, 2, 1.505, 1.25].map(nextRate)).toEqual([1.5, 2, 1, 2, 1])
  expect([1, 1.5].map(formatRate)).toEqual(['1×', '1.5×'])
  useLangStore.setState({ lang: 'fa' })
  expect(formatRate(1.5)).toBe('۱٫۵×')
})

it('seeks within the track', () => {
  expect([seekTarget(50, 0, 60), seekTarget(-5, 100, 60), seekTarget(500, 100, 60)]).toEqual([0, 0, 60])
})
