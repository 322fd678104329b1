import { expect, it } from 'vitest'
import { parseLaunchAction } from './launchRules'

it.each([
  [{ action: 'contacts' }, { action: 'contacts', conversationId: 0 }],
  [
    { action: 'chat', conversationId: '15', account: '7' },
    { action: 'chat', conversationId: 15, account: 7 },
  ],
  [
    { action: 'open', conversationId: 3, account: 2.5 },
    { action: 'open', conversationId: 3 },
  ],
  [{ action: 'chat', conversationId: 0 }, null],
  [{ action: 'call', conversationId: 3 }, null],
  [null, null],
  ['chat', null],
])('launch value %o', (value, action) => {
  expect(parseLaunchAction(value)).toEqual(action)
})
