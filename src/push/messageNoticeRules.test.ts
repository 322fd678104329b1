import { describe, expect, it } from 'vitest'
import type { Conversation, Message } from '@/core/protocol'
import { messageNoticeFrom } from './messageNoticeRules'

describe('message notices', () => {
  const message = {
    id: 5,
    conversationId: 9,
    senderId: 2,
    senderName: 'Omid',
    senderAvatar: null,
    type: 'text',
    content: 'hello',
  } as Message
  const chat = { id: 9, type: 'private' } as Conversation
  const notice = (changes: object, conversation: Conversation | undefined = chat, muted = false) =>
    messageNoticeFrom({ ...message, ...changes }, conversation, {
      myId: 1,
      muted,
      now: 77,
      avatarUrl: () => null,
      nameOf: (_id, name) => name,
    })

  it.each([{ senderId: 1 }, { isDeleted: true }, { type: 'system' }, { conversationId: 0 }])(
    'none for %o',
    (changes) => {
      expect(notice(changes)).toBeNull()
    },
  )

  it('none for muted and for saved messages', () => {
    expect(notice({}, chat, true)).toBeNull()
    expect(notice({}, { ...chat, isSaved: true })).toBeNull()
  })

  it('shows a caption but nothing of an official or unknown chat', () => {
    expect(notice({ type: 'image', albumId: 'a', content: 'at sea' })).toMatchObject({
      kind: 'album',
      preview: 'at sea',
    })
    expect(notice({ type: 'file', meta: { voice: { d: 2 } } })).toMatchObject({ kind: 'voice', preview: '' })
    expect(notice({}, { ...chat, isService: true })?.preview).toBe('')
    expect(
      messageNoticeFrom(message, undefined, {
        myId: 1,
        muted: false,
        now: 0,
        avatarUrl: () => null,
        nameOf: String,
      })?.preview,
    ).toBe('')
  })

  it('cuts the preview at 200 characters, never through an emoji', () => {
    expect(notice({ content: 'word\n'.repeat(100) })?.preview).toHaveLength(200)
    expect(notice({ content: `${'a'.repeat(199)}\u{1f600}` })?.preview).toBe('a'.repeat(199))
  })
})
