import { expect, test } from 'vitest'
import type { ServerDetail, VoicePerson } from '@/core/protocol'
import {
  readOverview,
  voiceByServer,
  voiceChannelsFor,
  voiceOwnersFromOverview,
  voiceRows,
} from './serverVoiceRules'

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
