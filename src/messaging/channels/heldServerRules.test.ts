import { describe, expect, it } from 'vitest'
import type { Channel, Server, ServerDetail } from '@/core/protocol'
import { patchChannel, recountServer, settleCounts } from './heldServerRules'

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
