import { describe, expect, it } from 'vitest'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from '@/messaging/testRecords'
import {
  createFreshTracker,
  createMessageKeyer,
  dropPendingTwins,
  freshKindOf,
  markFresh,
} from './messageKeys'

const local = (id: number, more: Partial<Message> = {}) =>
  aMessage({ id, content: 'ok', tempId: `t${id}`, sending: true, createdAt: '2025-01-01 12:00:00', ...more })
const served = (id: number, more: Partial<Message> = {}) =>
  aMessage({ id, content: 'ok', createdAt: '2025-01-01 12:00:00', ...more })

describe('keys', () => {
  it('pass from the row that was sent to the one that came back', () => {
    const keyer = createMessageKeyer()
    const sent = local(-1, { clientId: 'x' })
    keyer.update([sent])
    const back = served(5, { clientId: 'x' })
    const key = keyer.keyOf(sent)
    keyer.update([back])
    expect(keyer.keyOf(back)).toBe(key)
    const edited = served(5, { content: 'changed' })
    keyer.update([edited])
    expect(keyer.keyOf(edited)).toBe(key)
  })

  it('pass on by the words where the service names no row, newest to newest', () => {
    const keyer = createMessageKeyer()
    const [older, newer] = [local(-1), local(-2)]
    keyer.update([newer, older])
    const rows = [served(7), served(6), served(5, { content: 'other' })]
    keyer.update(rows)
    expect(rows.map(keyer.keyOf)).toEqual([keyer.keyOf(newer), keyer.keyOf(older), 'i5'])
  })

  it('are never equal in one list', () => {
    const keyer = createMessageKeyer()
    const rows = [served(6, { clientId: 'x' }), served(5, { clientId: 'x' })]
    keyer.update(rows)
    expect(new Set(rows.map(keyer.keyOf)).size).toBe(2)
    keyer.update([rows[1] as Message])
    expect(keyer.keyOf(rows[1] as Message)).toBe('c2:x#5')
    const late = served(4, { clientId: 'x' })
    keyer.update([...rows, late])
    expect(new Set([...rows, late].map(keyer.keyOf)).size).toBe(3)
  })
})

describe('the copy of a row still being sent', () => {
  const pending = local(-1)
  const kept = (...rows: Message[]) => dropPendingTwins(rows, (id) => id === 9).map(({ id }) => id)

  it('is left out', () => expect(kept(served(5), served(6), pending)).toEqual([5, -1]))

  it.each([
    ['has been shown', served(9), pending],
    ['names its own row', served(5, { clientId: 'y' }), pending],
    ['is an old message of the same words', served(5, { createdAt: '2024-12-24 12:00:00' }), pending],
    [
      'answers a row that will not go out',
      served(5),
      local(-1, { sending: false, failed: true, final: true }),
    ],
  ])('stays when it %s', (_, row, waiting) => expect(kept(row, waiting)).toEqual([row.id, -1]))

  it('may be a little older by another clock', () => {
    expect(kept(served(5, { createdAt: '2025-01-01 11:58:30' }), pending)).toEqual([-1])
  })

  it('leaves a list without one as it is', () => {
    const rows = [served(5)]
    expect(dropPendingTwins(rows)).toBe(rows)
  })
})

describe('fresh rows', () => {
  const tracked = (...lists: string[][]) => {
    const tracker = createFreshTracker()
    return lists.map((keys) => tracker.update(keys, (key) => key.startsWith('t'))).at(-1)
  }

  it.each([
    ['none in the first list', [['a']], [], 0],
    [
      'none at the old end',
      [
        ['b', 'a'],
        ['b', 'a', '0'],
      ],
      [],
      0,
    ],
    [
      'one below rows being sent',
      [
        ['t2', 't1', 'a'],
        ['t2', 't1', 'b', 'a'],
      ],
      ['b'],
      0,
    ],
    [
      'none in another list',
      [
        ['b', 'a'],
        ['d', 'c'],
      ],
      [],
      2,
    ],
    [
      'six after an empty list',
      [['a'], [], ['f', 'e', 'd', 'c', 'b', 'a']],
      ['f', 'e', 'd', 'c', 'b', 'a'],
      0,
    ],
  ])('%s', (_, lists, fresh, removed) => expect(tracked(...lists)).toEqual({ fresh, removed }))

  it('stay marked until their cells are made', () => {
    markFresh(['a'], 'slide', 1000)
    expect(freshKindOf('a', 1900)).toBe('slide')
    expect(freshKindOf('a', 1901)).toBeUndefined()
  })
})
