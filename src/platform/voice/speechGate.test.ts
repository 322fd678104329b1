import { expect, it } from 'vitest'
import { SpeechGate } from './speechGate'

const LOUD = 0.1
const QUIET = 0.0001

function hear(gate: SpeechGate, ...levels: number[]) {
  return levels.map((level) => gate.hear(level))
}

it('opens with the first loud frame, and tells which frame is the last', () => {
  const gate = new SpeechGate()
  expect(hear(gate, QUIET, LOUD)).toEqual([
    { voiced: false, last: false },
    { voiced: true, last: false },
  ])
  const after = hear(gate, ...Array<number>(30).fill(QUIET))
  const lastOnes = after.flatMap(({ last }, index) => (last ? [index] : []))
  expect(lastOnes).toHaveLength(1)
  expect(after.filter(({ voiced }) => voiced)).toHaveLength((lastOnes[0] ?? 0) + 1)
  expect((lastOnes[0] ?? 0) * 20).toBeGreaterThan(400)
})

it('stays shut for a key that is struck while the user types, not for a word', () => {
  const gate = new SpeechGate()
  gate.typing = true
  expect(hear(gate, LOUD, LOUD, LOUD, QUIET).some(({ voiced }) => voiced)).toBe(false)
  expect(hear(gate, LOUD, LOUD, LOUD, LOUD).map(({ voiced }) => voiced)).toEqual([false, false, false, true])
})
