import { describe, expect, it } from 'vitest'
import type { Message } from '@/messaging/messages/records'
import { aConversation, aMessage } from '@/messaging/testRecords'
import {
  offlineSeenAt,
  previewAfterClear,
  rowAfterClear,
  scrubClearedRows,
  withLastSeen,
  withoutGoneSince,
} from './chatRowRules'

const message = (id: number, more: Partial<Message> = {}) => aMessage({ id, ...more })
const bubble = (n: number) => aMessage({ id: -n, tempId: `m-${n}`, clientId: `c${n}`, sending: true })
const ids = (list: { id: number }[]) => list.map(({ id }) => id)

describe('after a clear', () => {
  it('previews the newest visible message, else nothing', () => {
    const time = '2025-01-01 10:00:00'
    expect(
      previewAfterClear([message(1), message(2, { isDeleted: true }), bubble(1)], time).lastMessageId,
    ).toBe(1)
    expect(previewAfterClear([bubble(1)], time)).toMatchObject({ lastMessage: null, lastMessageTime: time })
  })

  it('counts as unread what others wrote and still stands', () => {
    const kept = [
      message(6, { senderId: 2 }),
      message(7, { senderId: 1 }),
      message(8, { senderId: 2, isDeleted: true }),
      message(9, { senderId: 2, type: 'system' }),
    ]
    const row = aConversation({ id: 1, unreadCount: 9, manualUnread: true })
    expect(rowAfterClear(row, kept, 1, false)).toMatchObject({ unreadCount: 1, manualUnread: false })
    expect(rowAfterClear(row, kept, 1, true).unreadCount).toBe(0)
  })

  it('empties only rows whose preview was cleared', () => {
    const rows = [3, 5, 6, null].map((lastMessageId, i) =>
      aConversation({ id: i + 1, lastMessageId, lastMessage: 'x', unreadCount: 2 }),
    )
    const scrubbed = scrubClearedRows(rows, { 2: 5, 3: 5, 4: 5 })
    expect(scrubbed.map((row) => row.lastMessage)).toEqual(['x', null, 'x', 'x'])
    expect(scrubbed[1]).toMatchObject({ unreadCount: 0, lastMessageTime: rows[1]?.lastMessageTime })
    expect(scrubClearedRows(rows, { 3: 5 })).toBe(rows)
  })
})

it('does not bring back a conversation that went while its list was under way', () => {
  const rows = [aConversation({ id: 1 }), aConversation({ id: 2 })]
  const gone = { 2: { reason: 'left', at: 100 } } as const
  expect(ids(withoutGoneSince(rows, gone, 99))).toEqual([1])
  expect(withoutGoneSince(rows, gone, 100)).toBe(rows)
})

it('notes when somebody was last seen', () => {
  const now = Date.UTC(2025, 0, 1)
  expect(offlineSeenAt(true, '2025-01-01 09:00:00', true, now)).toBeNull()
  expect(offlineSeenAt(false, '2025-01-01 09:00:00', false, now)).toBe('2025-01-01 09:00:00')
  expect(offlineSeenAt(false, null, true, now)).toBe('2025-01-01T00:00:00.000Z')
  expect(offlineSeenAt(false, null, false, now)).toBeNull()

  const rows = [1, 2].map((id) =>
    aConversation({
      id,
      otherUser: { ...aConversation({ id }).otherUser!, id, lastSeen: '2025-01-01 09:00:00' },
    }),
  )
  const seen = withLastSeen(rows, { 2: '2025-01-01T10:00:00.000Z' })
  expect(seen[0]).toBe(rows[0])
  expect(seen[1]?.otherUser?.lastSeen).toBe('2025-01-01T10:00:00.000Z')
  expect(withLastSeen(rows, { 2: '2025-01-01 08:00:00' })).toBe(rows)
})
