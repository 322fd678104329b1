import { expect, test } from 'vitest'
import { handshakeRefusal } from './signOutRules'

test.each([
  ['توکن نامعتبر', { kind: 'auth' }],
  ['approval_pending', { kind: 'gate', code: 'approval_pending' }],
  ['Approval_Pending', { kind: 'other' }],
  ['toString', { kind: 'other' }],
  [undefined, { kind: 'other' }],
])('a handshake refused with %s', (message, refusal) => {
  expect(handshakeRefusal(message)).toEqual(refusal)
})
