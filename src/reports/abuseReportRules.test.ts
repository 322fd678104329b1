import { expect, it } from 'vitest'
import type { Message } from '@/messaging/messages/records'
import { canReportMessage, canReportUser, reportPreview } from './abuseReportRules'

const ME = 1
const message = (fields: Partial<Message> = {}) =>
  ({ id: 5, type: 'text', senderId: 2, content: 'hello', meta: null, albumId: null, ...fields }) as Message

it.each<[string, boolean, Partial<Message>]>([
  ['from somebody else', true, {}],
  ['of my own', false, { senderId: ME }],
  ['not sent yet', false, { id: -3 }],
  ['deleted', false, { isDeleted: true }],
  ['of the system', false, { type: 'system' }],
  ['of a bot', false, { senderIsBot: true }],
  ['of a channel app', true, { senderIsBot: true, botApp: true }],
  ['through a webhook', true, { senderIsBot: true, webhook: { id: 4 } }],
  ['a card of the music bot', false, { botApp: true, meta: { bot: {} } }],
])('a message %s: %s', (_, offered, fields) => {
  expect(canReportMessage(message(fields), ME, {})).toBe(offered)
})

it.each([
  [{ id: 2, username: 'sara' }, true],
  [{ id: ME, username: 'me' }, false],
  [{ id: 2, username: 'deleted_77' }, false],
  [{ id: 2, username: 'deleted_scenes' }, true],
  [{ id: 2, isBot: true }, false],
  [{ id: 2, isBot: true, botApp: true }, true],
  [null, false],
])('the user %o can be reported: %s', (user, offered) => {
  expect(canReportUser(user, ME)).toBe(offered)
})

it('shows the caption of a picture only within an album', () => {
  const caption = `  so \n many ${'😀'.repeat(200)}`
  expect(reportPreview(message({ type: 'image', content: caption }))).toEqual({ kind: 'image', text: '' })
  const shown = reportPreview(message({ type: 'image', content: caption, albumId: 'a' }))
  expect(shown).toEqual({ kind: 'image', text: `so many ${'😀'.repeat(132)}` })
})
