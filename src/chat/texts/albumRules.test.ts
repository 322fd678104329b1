import { describe, expect, it } from 'vitest'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from '@/messaging/testRecords'
import { albumRuns, albumSelectIds, createAlbumTracker, toggleAllInSet } from './albumRules'

const picture = (id: number, more: Partial<Message> = {}) =>
  aMessage({ id, type: 'image', albumId: 'a', fileUrl: `/${id}`, ...more })
const keyOf = (row: Message) => `k${row.id}`
const newestFirst = (...rows: Message[]) => rows.reverse()

describe('albums', () => {
  it('are runs of one sender and one id', () => {
    const rows = newestFirst(
      picture(1),
      picture(2),
      picture(3, { senderId: 5 }),
      aMessage({ id: 4 }),
      picture(5),
      picture(6, { isDeleted: true }),
      picture(7),
      picture(8, { albumId: 'b' }),
    )
    const { lead, hidden, byId } = albumRuns(rows, keyOf)
    expect([...lead.keys()]).toEqual(['k5', 'k1'].sort())
    expect([...hidden].sort()).toEqual(['k2', 'k6', 'k7'])
    expect(lead.get('k5')?.tiles.map(({ id }) => id)).toEqual([5, 7])
    expect(byId.get(6)).toBe(lead.get('k5'))
    expect(byId.has(3)).toBe(false)
  })

  it('show the oldest row when all are deleted', () => {
    const rows = newestFirst(picture(1, { isDeleted: true }), picture(2, { isDeleted: true }))
    expect(albumRuns(rows, keyOf).lead.get('k1')).toMatchObject({ shown: { id: 1 }, tiles: [] })
  })

  it('keep their object while their rows stay', () => {
    const tracker = createAlbumTracker()
    const album = [picture(2), picture(1)]
    const first = tracker.update(album, keyOf).lead.get('k1')
    expect(tracker.update([aMessage({ id: 3 }), ...album], keyOf).lead.get('k1')).toBe(first)
    expect(tracker.update([picture(2), picture(1)], keyOf).lead.get('k1')).not.toBe(first)
  })
})

it('selects an album as one', () => {
  expect(albumSelectIds([picture(1), picture(-2), picture(3, { failed: true })])).toEqual([1])
  expect(toggleAllInSet(new Set([1, 9]), [1, 2])).toEqual(new Set([1, 9, 2]))
  expect(toggleAllInSet(new Set([1, 9, 2]), [1, 2])).toEqual(new Set([9]))
  expect(toggleAllInSet(new Set([9]), [])).toEqual(new Set([9]))
})
