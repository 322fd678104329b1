import { expect, it } from 'vitest'
import { numbersFrom } from '@/core/testChance'
import { withEntry, withoutEntry } from './recordById'

it('reads like a plain record, and never changes', () => {
  const random = numbersFrom(5)
  let entries: Record<number, number> = { 7: 1 }
  let plain: Record<number, number> = { 7: 1 }
  for (let step = 0; step < 500; step++) {
    const id = 1 + Math.floor(random() * 300) * 997
    const [before, plainBefore] = [entries, plain]
    if (random() < 0.3) {
      entries = withoutEntry(entries, id)
      const { [id]: _, ...rest } = plain
      plain = rest
    } else {
      entries = withEntry(entries, id, step)
      plain = { ...plain, [id]: step }
    }
    expect([entries[id], id in entries]).toEqual([plain[id], id in plain])
    if (step % 50) continue
    expect(before).toEqual(plainBefore)
    expect({ ...entries }).toEqual(plain)
    expect(JSON.parse(JSON.stringify(entries))).toEqual(plain)
  }
  expect(() => Object.assign(entries, { 7: 2 })).toThrow()
  expect([`${entries}`, entries[0], 'toString' in entries]).toEqual(['[object Object]', undefined, true])
})

it('stays the same when nothing changes', () => {
  const entries = withEntry({}, 1, 'a')
  expect(withEntry(entries, 1, 'a')).toBe(entries)
  expect(withoutEntry(entries, 2)).toBe(entries)
})
