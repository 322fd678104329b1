import { expect, it } from 'vitest'
import { readMessage } from './chatRecords'

const sound = {
  id: 5,
  conversationId: 1,
  senderId: 2,
  senderName: 'Sara',
  type: 'file',
  content: 'a.pdf',
  fileUrl: '/uploads/a.pdf',
  fileName: 'a.pdf',
  createdAt: '2025-01-02 12:00:00',
  meta: null,
  replyPreview: { id: 4, senderName: 'Omid', type: 'text', content: 'the file?', isDeleted: false },
  reactions: [{ emoji: '👍', userId: 3 }],
}

it('passes a sound message as it is', () => expect(readMessage(sound)).toBe(sound))

it.each([
  ['senderAvatar', {}, null],
  ['fileUrl', 7, null],
  ['fileName', { a: 1 }, null],
  ['forwardedFromName', [], null],
  ['reactions', [null, { emoji: {} }, ...sound.reactions], sound.reactions],
  ['replyPreview', { ...sound.replyPreview, content: 7 }, { ...sound.replyPreview, content: '' }],
])('takes out of a message what would break its bubble: %s', (field, wrong, right) => {
  expect(readMessage({ ...sound, [field]: wrong })).toMatchObject({ ...sound, [field]: right })
})
