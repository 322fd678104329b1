import { expect, it } from 'vitest'
import type { Channel, Server, ServerDetail } from '@/core/protocol'
import { nowUtcString } from '@/i18n/format'
import { aConversation } from '@/messaging/testRecords'
import { mutedEntries, serversMissingChannelNames } from './mutedListRules'

const now = new Date(2025, 0, 1, 12).getTime()
const inHours = (hours: number) => nowUtcString(now + hours * 3_600_000)
const server = (id: number, more: Partial<Server>) =>
  ({ id, name: `Server ${id}`, icon: null, mutedUntil: null, mutedChannels: {}, ...more }) as Server

it('lists what is muted as chats, servers and channels, each by name, until it ends', () => {
  const chats = [
    aConversation({ id: 1, name: 'Zoe', mutedUntil: 'forever' }),
    aConversation({ id: 2, name: 'Ali', mutedUntil: inHours(1) }),
    aConversation({ id: 3, name: 'Past', mutedUntil: inHours(-1) }),
  ]
  const servers = [
    server(4, { mutedUntil: 'forever', mutedChannels: { 40: inHours(2), 41: inHours(-2) } }),
    server(5, { mutedChannels: { 50: 'forever' } }),
  ]
  const channels = [{ id: 50, name: 'news', mutedUntil: 'forever' }] as Channel[]
  const details = { 5: { ...server(5, {}), channels } as ServerDetail }
  const shown = mutedEntries(chats, servers, details, now)
  expect(shown.map(({ title, context }) => [title, context])).toEqual([
    ['Ali', null],
    ['Zoe', null],
    ['Server 4', null],
    ['#…', 'Server 4'],
    ['#news', 'Server 5'],
  ])
  expect(serversMissingChannelNames(servers, details, now)).toEqual([4])
})
