import { describe, expect, it } from 'vitest'
import type { Channel, Server, ServerDetail } from '@/core/protocol'
import type { Message } from '@/messaging/messages/records'
import {
  changedDelay,
  newJournal,
  patchChannel,
  planServerChange,
  recountServer,
  restSendIsFinal,
  settleCounts,
  settleLatest,
} from './channelRules'

const messages = (from: number, to: number): Message[] =>
  Array.from({ length: to - from + 1 }, (_, i) => ({ id: from + i, content: `${from + i}` }) as Message)
const idsOf = (list: Message[]) => list.map(({ id }) => id)

describe('server counts', () => {
  const channels = [
    { id: 1, type: 'text', unreadCount: 3, mentionCount: 1, mutedUntil: 'forever' },
    { id: 2, type: 'text', unreadCount: 2, mentionCount: 0, mutedUntil: null },
    { id: 3, type: 'voice', unreadCount: 9, mentionCount: 9, mutedUntil: null },
  ] as Channel[]
  const details = { 5: { id: 5, channels } as ServerDetail }
  const servers = [{ id: 4 }, { id: 5, unreadCount: 0, mentionCount: 0 }] as Server[]

  it('counts mentions of muted channels, but not their messages, and nothing of voice channels', () => {
    const counted = recountServer(servers, details, 5)
    expect(counted[1]).toMatchObject({ unreadCount: 2, mentionCount: 1 })
    expect(counted[0]).toBe(servers[0])
    expect(recountServer(counted, details, 5)).toBe(counted)
    expect(recountServer(servers, details, 4)).toBe(servers)
  })

  it('patches one channel and leaves the others as they are', () => {
    const next = patchChannel(details, 5, 2, ({ unreadCount }) => ({ unreadCount: unreadCount + 1 }))
    expect(next[5]?.channels[1]?.unreadCount).toBe(3)
    expect(next[5]?.channels[0]).toBe(channels[0])
    expect(patchChannel(details, 5, 2, { unreadCount: 2 })).toBe(details)
    expect(patchChannel(details, 5, 99, { unreadCount: 1 })).toBe(details)
    expect(patchChannel(details, 6, 2, { unreadCount: 1 })).toBe(details)
  })
})

describe('settleLatest', () => {
  const pageOf = (page: Message[]) => ({ messages: page, isFull: page.length >= 50 })

  it.each([
    ['joins what is held', messages(100, 160), messages(151, 200), false, idsOf(messages(100, 200)), false],
    [
      'replaces what it does not reach',
      messages(1, 90),
      messages(151, 200),
      false,
      idsOf(messages(151, 200)),
      true,
    ],
    [
      'goes before what came since the channel was empty',
      messages(200, 200),
      messages(151, 200),
      false,
      idsOf(messages(151, 200)),
      true,
    ],
    [
      'replaces what was sent before any was loaded',
      [...messages(7, 7), ...messages(160, 160)],
      messages(151, 200),
      undefined,
      idsOf(messages(151, 200)),
      true,
    ],
    ['is everything when short', messages(1, 90), messages(95, 99), true, idsOf(messages(95, 99)), false],
    ['may have older ones before it', [], messages(1, 50), undefined, idsOf(messages(1, 50)), true],
  ])('a page %s', (_what, held, page, hadOlder, ids, hasOlder) => {
    const settled = settleLatest(held, pageOf(page), newJournal(held.at(-1)?.id), hadOlder)
    expect(idsOf(settled.list)).toEqual(ids)
    expect(settled.hasOlder).toBe(hasOlder)
  })

  it('takes in what arrived meanwhile, unless it would leave a hole', () => {
    const journal = newJournal()
    for (const message of [...messages(7, 7), ...messages(201, 201)]) journal.arrived.set(message.id, message)
    const { list } = settleLatest([], pageOf(messages(151, 200)), journal, undefined)
    expect(idsOf(list)).toEqual(idsOf(messages(151, 201)))
    expect(idsOf(settleLatest([], pageOf([]), journal, undefined).list)).toEqual([7, 201])
  })

  it('keeps unsent bubbles last, but not those that the page shows as sent', () => {
    const bubble = (id: number, clientId: string) =>
      ({ id, clientId, tempId: clientId, failed: true }) as Message
    const stored = { id: 9, clientId: 'a' } as Message
    const { list } = settleLatest(
      [bubble(-1, 'a'), bubble(-2, 'b')],
      pageOf([stored]),
      newJournal(),
      undefined,
    )
    expect(idsOf(list)).toEqual([9, -2])
  })
})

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

it.each([
  ['knew of it', 3, 3, 1, 3],
  ['did not know', 2, 3, 1, 3],
  ['found it read on another device', 0, 9, 1, 1],
  ['found more than was heard of', 7, 1, 1, 7],
  ['comes first', 3, undefined, 1, 3],
  ['comes first and knows nothing', 0, undefined, 2, 2],
  ['was quiet', 4, 9, 0, 4],
])('counts anew by an answer that %s', (_, answered, held, written, count) => {
  const counts = (unreadCount: number) => ({ unreadCount, mentionCount: 0 })
  const settled = settleCounts(counts(answered), held === undefined ? held : counts(held), counts(written))
  expect(settled.unreadCount).toBe(count)
})

it('plans the reloads of a server change', () => {
  const plan = (kinds: string[], isLoaded: boolean) =>
    Object.entries(planServerChange(new Set(kinds), isLoaded))
      .filter(([, on]) => on)
      .map(([name]) => name)
  expect(plan(['members'], true)).toEqual([])
  expect(plan(['channels'], false)).toEqual(['summaries'])
  expect(plan(['channels'], true)).toEqual(['detail'])
  expect(plan(['roles'], true)).toEqual(['detail', 'rejoin'])
  expect(plan(['detail'], true)).toEqual(['list', 'detail', 'rejoin'])
  expect([changedDelay(0), changedDelay(0.9999)]).toEqual([300, 1499])
})
