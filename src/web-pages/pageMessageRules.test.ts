import { expect, test } from 'vitest'
import { messageFrom, parsePageMessage } from './pageMessageRules'

const read = (fields: object) => parsePageMessage(JSON.stringify({ tavik: 1, ...fields }))

test.each([
  ['without its mark', { tavik: undefined, type: 'ready' }],
  ['marked by a text', { tavik: '1', type: 'ready' }],
  ['of an unknown type', { type: 'sign-out' }],
  ['named like a part of every object', { type: 'constructor' }],
  ['with an unknown wish for the voice', { type: 'voice', op: 'record' }],
])('a message %s is none', (_name, fields) => {
  expect(read(fields)).toBeNull()
})

test.each([
  ['12', 12],
  [12.5, 0],
  [-3, 0],
  [undefined, 0],
  [{}, 0],
])('the channel %j is read as %i', (channelId, id) => {
  expect(read({ type: 'voice', op: 'join', channelId, on: 'true' })).toEqual({
    type: 'voice',
    op: 'join',
    channelId: id,
    name: '',
    on: false,
  })
})

test.each([
  ['https://web.tavik.example/games', 'ready', true],
  ['https://www.tavik.example', 'ready', true],
  ['https://evil.example/games', 'ready', false],
  ['https://evil.example', 'boot-failed', false],
  ['null', 'voice', false],
  ['about:blank', 'copy', false],
  ['about:blank', 'boot-failed', true],
])('%s may say "%s": %s', (sender, type, isHeard) => {
  const text = JSON.stringify({ tavik: 1, type, op: 'join' })
  expect(messageFrom(sender, text, 'https://web.tavik.example') !== null).toBe(isHeard)
})
