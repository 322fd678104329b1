import { describe, expect, it } from 'vitest'
import type { Message } from '@/messaging/messages/records'
import { newJournal, settleLatest } from './channelPageRules'

const messages = (from: number, to: number): Message[] =>
  Array.from({ length: to - from + 1 }, (_, i) => ({ id: from + i, content: `${from + i}` }) as Message)

const idsOf = (list: Message[]) => list.map(({ id }) => id)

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
