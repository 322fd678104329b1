import { describe, expect, it } from 'vitest'
import { numbersFrom } from '@/core/testChance'
import { aMessage } from '@/messaging/testRecords'
import {
  confirmSent,
  dropCleared,
  hasOlderAfterLatest,
  joinLatestPage,
  keepAfterClear,
  mergeMessages,
  newestId,
  oldestId,
} from './messageListRules'
import type { Message } from './records'

const message = (id: number, more: Partial<Message> = {}) => aMessage({ id, ...more })
const bubble = (n: number, more: Partial<Message> = {}) =>
  aMessage({ id: -n, tempId: `m-${n}`, clientId: `c${n}`, sending: true, ...more })
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => message(from + i))
const ids = (list: { id: number }[]) => list.map(({ id }) => id)

describe('merging messages', () => {
  it.each<[string, Message[], Message[], number[]]>([
    ['a newer message before the bubbles', [message(1), bubble(1)], [message(2)], [1, 2, -1]],
    ['an older page', range(5, 7), range(2, 4), [2, 3, 4, 5, 6, 7]],
    ['a page that overlaps', range(3, 6), range(1, 4), [1, 2, 3, 4, 5, 6]],
    ['a page out of order, with one twice', [message(2)], [message(4), message(1), message(4)], [1, 2, 4]],
    ['bubbles, which never come from outside', [message(1), bubble(1)], [bubble(2), message(2)], [1, 2, -1]],
    [
      'the message of a bubble',
      [message(1), bubble(1), bubble(2)],
      [message(2, { clientId: 'c1' })],
      [1, 2, -2],
    ],
  ])('takes in %s', (_, held, incoming, expected) => {
    expect(ids(mergeMessages(held, incoming))).toEqual(expected)
  })

  it('takes the newer copy, but never loses the client id', () => {
    const merged = mergeMessages(
      [message(1, { clientId: 'c9', content: 'old' })],
      [message(1, { content: 'new' })],
    )
    expect(merged).toMatchObject([{ id: 1, clientId: 'c9', content: 'new' }])
  })

  it('agrees with a plain merge by id, whatever arrives', () => {
    const random = numbersFrom(7)
    for (let round = 0; round < 300; round++) {
      const some = (most: number) =>
        Array.from({ length: Math.floor(random() * most) }, () => message(1 + Math.floor(random() * 20)))
      const held = mergeMessages([], some(15))
      const incoming = some(8)
      const dropBelow = random() < 0.3 ? Math.floor(random() * 20) : 0
      const kept = held.filter(({ id }) => !dropBelow || id >= dropBelow)
      const expected = [...new Set(ids([...kept, ...incoming]))].sort((a, b) => a - b)
      expect(ids(mergeMessages(held, incoming, { dropBelow }))).toEqual(expected)
    }
  })

  it('keeps the messages that it does not touch', () => {
    const held = range(1, 3)
    const merged = mergeMessages(held, [message(2), message(4)])
    expect([merged[0], merged[2]]).toEqual([held[0], held[2]])
    expect(merged[0]).toBe(held[0])
    expect(mergeMessages(held, [])).toBe(held)
  })
})

describe('joining the latest page', () => {
  it.each([
    { cached: range(1, 5), page: range(56, 105), gap: true, oldest: 56, hasOlder: true },
    { cached: range(1, 5), page: range(56, 104), gap: false, oldest: 1, hasOlder: false },
    { cached: range(1, 60), page: range(56, 105), gap: false, oldest: 1, hasOlder: undefined },
    { cached: [bubble(1)], page: range(56, 105), gap: false, oldest: 56, hasOlder: true },
  ])('leaves no hole: $page.length new after $cached.length', ({ cached, page, gap, oldest, hasOlder }) => {
    const joined = joinLatestPage([...cached, bubble(9)], page, 50)
    expect(joined.gap).toBe(gap)
    expect(oldestId(joined.list)).toBe(oldest)
    expect(joined.list.at(-1)?.tempId).toBe('m-9')
    const known = hasOlder === undefined ? false : undefined
    expect(hasOlderAfterLatest(page.length, 50, gap, known)).toBe(hasOlder ?? false)
  })

  it('counts only what the service has confirmed', () => {
    const list = [message(3), message(8), bubble(1), bubble(2, { failed: true, sending: false })]
    expect([oldestId(list), newestId(list)]).toEqual([3, 8])
    expect([oldestId([bubble(1)]), newestId([bubble(1)]), newestId(undefined)]).toEqual([0, 0, 0])
  })
})

describe('a confirmed message', () => {
  it('takes the place of its bubble, by either id', () => {
    for (const [tempId, clientId] of [
      ['m-1', undefined],
      [undefined, 'c1'],
    ]) {
      const list = confirmSent([message(1), bubble(1), bubble(2)], tempId, message(2), clientId)
      expect(ids(list)).toEqual([1, 2, -2])
    }
  })

  it('stands once when its page came first', () => {
    const paged = mergeMessages([bubble(1)], [message(5, { clientId: 'c1' })])
    const list = confirmSent(paged, 'm-1', message(5), 'c1')
    expect(list).toMatchObject([{ id: 5, clientId: 'c1', sending: false, failed: false }])
    expect(list).toHaveLength(1)
  })
})

describe('after a clear', () => {
  const quoting = (id: number, replyTo: number) =>
    message(id, {
      replyTo,
      replyPreview: { id: replyTo, senderName: 'Sara', type: 'text', content: 'secret', isDeleted: false },
    })

  it('hides messages up to the mark, and what quotes say of them', () => {
    const list = [message(5), quoting(7, 5), quoting(8, 6)]
    const kept = dropCleared(list, 5)
    expect(ids(kept)).toEqual([7, 8])
    expect(kept[0]?.replyPreview).toEqual({
      id: 5,
      senderName: 'Sara',
      type: 'text',
      content: '',
      isDeleted: true,
    })
    expect(kept[1]).toBe(list[2])
    expect(dropCleared(kept, 5)).toBe(kept)
    expect(dropCleared(list, 0)).toBe(list)
  })

  it('keeps only the bubbles that are still to be sent', () => {
    const list = [message(4), message(6), bubble(1), bubble(2, { sending: false, failed: true, final: true })]
    expect(ids(keepAfterClear(list, 5, new Set(['m-1'])))).toEqual([6, -1])
  })
})
