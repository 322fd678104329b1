import { expect, it } from 'vitest'
import { readAbroadThread } from './abroadThreadRecord'

it('keeps what can be drawn of a broken answer', () => {
  const messages = [null, 'x', { id: {}, from: 7, kind: 'approved', body: { a: 1 } }, { id: 4, body: 'hi' }]
  expect(readAbroadThread({ status: {}, email: [], canReply: 'yes', messages })).toEqual({
    status: '',
    email: null,
    canReply: false,
    messages: [
      { id: 'at 2', from: 'team', kind: 'approved', body: '' },
      { id: 4, from: 'team', kind: 'message', body: 'hi' },
    ],
  })
  expect(readAbroadThread({ status: 'pending', messages: {} })).toMatchObject({ messages: [] })
})
