import { expect, test } from 'vitest'
import type { Server } from '@/core/protocol'
import { filterCounts, filterServers } from './serverFilterRules'

test('the search leaves the counts alone, and a mute hides what is unread', () => {
  const server = (id: number, name: string, mutedUntil: string | null) =>
    ({ id, name, unreadCount: 2, mentionCount: 0, mutedUntil }) as Server
  const servers = [server(1, 'Tea House', null), server(2, 'Chess', 'forever')]
  const context = { voice: {}, favorites: [2] }
  expect(filterServers(servers, 'all', '  tea ', context).map(({ id }) => id)).toEqual([1])
  expect(filterCounts(servers, context)).toEqual({ all: 2, voice: 0, unread: 1, favorites: 1 })
})
