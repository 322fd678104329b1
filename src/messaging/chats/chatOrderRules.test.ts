import { describe, expect, it } from 'vitest'
import { numbersFrom } from '@/core/testChance'
import type { Conversation } from '@/messaging/messages/records'
import { aConversation } from '@/messaging/testRecords'
import { placeConversation, sortConversations } from './chatOrderRules'

const ids = (list: { id: number }[]) => list.map(({ id }) => id)

describe('the order of conversations', () => {
  const row = (id: number, time: string | null, more: Partial<Conversation> = {}) =>
    aConversation({ id, lastMessageTime: time, ...more })

  it('puts pinned rows first, then the newest, an empty one by its creation', () => {
    const rows = [
      row(1, '2025-01-02 10:00:00'),
      row(2, null, { createdAt: '2025-01-03 10:00:00' }),
      row(3, '2024-01-01 10:00:00', { isPinned: true }),
    ]
    expect(ids(sortConversations(rows))).toEqual([3, 2, 1])
  })

  it('tells messages of one second apart by their numbers', () => {
    const time = '2025-01-02 10:00:00'
    const rows = [row(1, time, { lastMessageId: 8 }), row(2, time, { lastMessageId: 9 })]
    expect(ids(sortConversations(rows))).toEqual([2, 1])
    expect(ids(placeConversation(rows, 1, rows[1]!))).toEqual([2, 1])
  })

  it('moves one row as sorting all of them would', () => {
    const random = numbersFrom(3)
    let rows = sortConversations(
      Array.from({ length: 12 }, (_, i) =>
        row(i + 1, `2025-01-01 10:00:${10 + Math.floor(random() * 6)}`, { isPinned: i < 2 }),
      ),
    )
    for (let round = 0; round < 300; round++) {
      const at = Math.floor(random() * rows.length)
      const changed = { ...rows[at]!, lastMessageTime: `2025-01-01 10:00:${10 + Math.floor(random() * 6)}` }
      const sorted = sortConversations(rows.with(at, changed))
      rows = placeConversation(rows, at, changed)
      expect(ids(rows)).toEqual(ids(sorted))
    }
  })
})
