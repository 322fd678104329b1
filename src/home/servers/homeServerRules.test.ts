import { expect, test } from 'vitest'
import type { Server, ServerDetail, VoicePerson } from '@/core/protocol'
import {
  filterCounts,
  filterServers,
  parseFavorites,
  parseInviteCode,
  readOverview,
  voiceByServer,
  voiceChannelsFor,
  voiceOwnersFromOverview,
  voiceRows,
} from './homeServerRules'

const person = (userId: number) => ({ userId, name: `p${userId}`, avatar: null, muted: false }) as VoicePerson

const overview = readOverview({
  servers: {
    7: { online: 3, voice: [{ id: 71, name: 'Lobby' }, { id: 'x' }], connect: false },
    8: { online: 'many' },
    9: null,
  },
})

test('who talks is told by server, each person once', () => {
  const voice = { 71: [person(1), person(2)], 72: [person(2)], 81: [person(3)], 99: [person(4)] }
  const owners = { ...voiceOwnersFromOverview(overview), 72: 7, 81: 8 }
  const found = voiceByServer(voice, owners, [7, 8])
  expect(found[7]?.people.map(({ userId, channelId }) => [userId, channelId])).toEqual([
    [1, 71],
    [2, 71],
  ])
  expect([found[7]?.together, found[8]?.together, found[99]]).toEqual([true, false, undefined])
})

test('an opened server knows its voice channels better than the overview', () => {
  expect(voiceChannelsFor(undefined, overview[8], {})).toEqual({ list: null, connect: null })
  expect(voiceChannelsFor(undefined, overview[7], { 71: [person(1)] })).toMatchObject({
    list: [{ id: 71, people: [{ userId: 1 }] }],
    connect: false,
  })
  const detail = { myRole: 'owner', channels: [{ id: 5, name: 'Hall', type: 'voice' }] }
  expect(voiceChannelsFor(detail as unknown as ServerDetail, overview[7], {})).toMatchObject({
    list: [{ id: 5 }],
    connect: true,
  })
})

test('of more than three voice channels only those in use are listed', () => {
  const empty = [1, 2, 3, 4].map((id) => ({ id, name: '', people: [] }))
  const counts = (list: typeof empty, call?: number) => {
    const { shown, hidden } = voiceRows(list, call)
    return [shown.length, hidden]
  }
  expect([counts(empty), counts(empty, 2), counts(empty.slice(1))]).toEqual([
    [0, 4],
    [1, 3],
    [3, 0],
  ])
})

test('the search leaves the counts alone, and a mute hides what is unread', () => {
  const server = (id: number, name: string, mutedUntil: string | null) =>
    ({ id, name, unreadCount: 2, mentionCount: 0, mutedUntil }) as Server
  const servers = [server(1, 'Tea House', null), server(2, 'Chess', 'forever')]
  const context = { voice: {}, favorites: [2] }
  expect(filterServers(servers, 'all', '  tea ', context).map(({ id }) => id)).toEqual([1])
  expect(filterCounts(servers, context)).toEqual({ all: 2, voice: 0, unread: 1, favorites: 1 })
})

test.each([
  ['abcd1234', 'ABCD1234'],
  [' ab-cd 12-34 ', 'ABCD1234'],
  ['https://tavik.example/Invite/xY12ab', 'XY12AB'],
  ['see invite/abcdefghijklmnopqrst now', 'ABCDEFGHIJKLMNOP'],
  ['abc12', null],
  ['a'.repeat(17), null],
  ['', null],
])('an invitation typed as %j', (typed, code) => {
  expect(parseInviteCode(typed)).toBe(code)
})

test('damaged favourites cost no more than themselves', () => {
  expect([parseFavorites('[3,"3",0,-1,"x",7]'), parseFavorites('{}'), parseFavorites('[3')]).toEqual([
    [3, 7],
    [],
    [],
  ])
})
