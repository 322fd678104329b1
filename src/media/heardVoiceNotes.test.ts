import { expect, it, vi } from 'vitest'
import { files } from '@/platform/storage/files'
import { addPlayed, parsePlayed, PLAYED_CAP } from './heardRules'
import { useVoicePlayed } from './heardVoiceNotes'

const ids = (count: number) => Array.from({ length: count }, (_, at) => at + 1)

it.each([
  ['[3,"4",3,-1,2.5,0]', [3, 4]],
  ['{"3":true}', []],
  ['[3,', []],
  [null, []],
  [JSON.stringify(ids(450)), ids(450).slice(50)],
])('reads %.20s', (text, list) => expect(parsePlayed(text)).toEqual(list))

it('drops the oldest for a new one', () => {
  expect(addPlayed(ids(PLAYED_CAP), 999)).toEqual([...ids(PLAYED_CAP).slice(1), 999])
})

it('writes each note once', () => {
  const write = vi.spyOn(files, 'write')
  for (const id of [7, 7, 0, -3, 1.5]) useVoicePlayed.getState().mark(id)
  expect(write.mock.calls).toEqual([['tavik-voice-played.json', '[7]']])
  expect(useVoicePlayed.getState().has(7)).toBe(true)
})
