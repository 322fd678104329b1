import { expect, test } from 'vitest'
import { isValidEvent } from './serviceEventRules'

test.each([
  ['contact:joined', { name: null }],
  ['server:timeout', { serverId: 5, until: null }],
  ['server:voice:mod', { deaf: true, by: null }],
  ['server:changed', { serverId: 5 }],
  ['channel:message:edited', { channelId: 1, messageId: 2, bot: true }],
  ['call:poked', { from: { id: 3 } }],
  ['session:revoked', undefined],
  ['made:up', 7],
])('%s may lack what its handler can do without', (event, payload) => {
  expect(isValidEvent(event, payload)).toBe(true)
})

test.each([
  ['contact:joined', null],
  ['server:timeout', { until: null }],
  ['message:sent', { tempId: 'a', message: { id: 1 } }],
  ['channel:voice:state', { channelId: 1, participants: {} }],
])('%s is dropped without what its handler relies on', (event, payload) => {
  expect(isValidEvent(event, payload)).toBe(false)
})
