import { expect, test } from 'vitest'
import type { Call } from '@/calls/callState'
import type { CallParticipant } from '@/core/protocol'
import type { VoiceRequest } from '../pageMessageRules'
import { type VoiceFacts, voiceJs, worldVoiceAct, worldVoiceState } from './worldVoiceRules'

const person = (userId: number): CallParticipant => ({
  userId,
  name: `Person ${userId}`,
  username: `p${userId}`,
  avatar: userId % 2 ? '/uploads/face.png' : 'https://elsewhere.example/face.png',
  state: 'connected',
  ping: null,
  muted: false,
  deafened: false,
  sh: false,
})
const call = (fields: Partial<Call>): Call => ({
  scope: 'channel',
  id: 12,
  serverId: 7,
  isGroup: true,
  title: 'Lounge',
  callType: 'audio',
  startedAt: 1,
  ...fields,
})
const facts = (fields: Partial<VoiceFacts>): VoiceFacts => ({
  call: null,
  participants: [],
  levels: {},
  selfSpeaking: true,
  muted: false,
  deafened: false,
  ...fields,
})
const roomCall = call({ scope: 'conv', id: 42, serverId: undefined })

test('a crowd is cut off, but never the user', () => {
  const participants = Array.from({ length: 70 }, (_, i) => person(i + 1))
  const { people } = worldVoiceState(facts({ call: call({}), participants }), 70, 0.02, 7)
  expect(people).toHaveLength(65)
  expect(people.at(-1)).toEqual({ id: 70, speaking: true, muted: false, deafened: false })
})

test('only in the room of a chat do people carry names and pictures of the service', () => {
  const participants = [person(1), person(2)]
  const state = facts({ call: roomCall, participants, levels: { 1: 0.02, 2: 0.03 } })
  expect(worldVoiceState(state, undefined, 0.02, -42).people).toEqual([
    { id: 1, speaking: false, muted: false, deafened: false, name: 'Person 1', avatar: '/uploads/face.png' },
    { id: 2, speaking: true, muted: false, deafened: false, name: 'Person 2' },
  ])
  expect(worldVoiceState(state, undefined, 0.02, -43).call).toBeNull()
})

test.each<[string, Partial<VoiceRequest>, Call | null, number, object]>([
  ['join', { op: 'join', channelId: 12 }, null, 7, { do: 'join', channelId: 12, name: 'Lounge' }],
  ['join twice', { op: 'join', channelId: 12 }, call({}), 7, { do: 'tell' }],
  ['join a text channel', { op: 'join', channelId: 13 }, null, 7, { do: 'nothing' }],
  [
    'join from a private call',
    { op: 'join', channelId: 12 },
    roomCall,
    7,
    { do: 'ask', callTitle: 'Lounge' },
  ],
  ['leave another server', { op: 'leave' }, call({ serverId: 8 }), 7, { do: 'tell' }],
  ['mute', { op: 'mute', on: true }, call({}), 7, { do: 'mute' }],
  ['unmute when open', { op: 'mute', on: false }, call({}), 7, { do: 'tell' }],
  ['join in a room', { op: 'join', channelId: 12 }, null, -42, { do: 'tell' }],
])('the page asks to %s', (_name, wish, current, worldId, expected) => {
  const request = { type: 'voice', op: 'hello', channelId: 0, name: '', on: false, ...wish } as VoiceRequest
  const channels = new Map([[12, 'Lounge']])
  expect(worldVoiceAct(request, facts({ call: current }), worldId, channels)).toMatchObject(expected)
})

test('no name can end the script that carries it', () => {
  const title = '</script><script>alert(1)</script>\u2028'
  const script = voiceJs(worldVoiceState(facts({ call: call({ title }) }), 1, 0.02, 7))
  expect(script).not.toMatch(/<|\u2028/)
})
