import { expect, it } from 'vitest'
import { restSendIsFinal } from './channelSendRules'

it('knows which refusals over REST no repetition changes', () => {
  const final = ([status, code]: [number, string | null]) => restSendIsFinal(status, code)
  expect(
    (
      [
        [400, 'x'],
        [404, null],
        [403, null],
        [403, 'missing_permission'],
      ] as [number, string | null][]
    ).every(final),
  ).toBe(true)
  expect(
    (
      [
        [403, 'rate'],
        [429, null],
        [500, null],
        [0, null],
      ] as [number, string | null][]
    ).some(final),
  ).toBe(false)
})
