import type { ReplyPreview } from '@/core/protocol'
import { WORDS_ALONE } from './localBubble'
import type { Message } from './records'

/** The quoted message as far as its preview tells. */
export function replyPreviewMessage(preview: ReplyPreview | null | undefined): Message | null {
  if (!preview?.id) return null
  const isDeleted = Boolean(preview.isDeleted)
  const hasFile = !isDeleted && preview.type !== 'text' && preview.type !== 'system'
  return {
    id: preview.id,
    senderId: 0,
    senderUsername: '',
    senderName: preview.senderName || '',
    senderAvatar: null,
    content: isDeleted ? '' : preview.content || '',
    type: preview.type,
    ...WORDS_ALONE,
    // The preview of a file carries its name as the content.
    fileName: hasFile ? (preview.content ?? null) : null,
    isDeleted,
    meta: null,
    createdAt: '',
  }
}

/** A quote of a cleared message shows as one of a deleted message. */
export function quoteAfterClear(message: Message, mark: number | undefined): Message {
  const id = message.replyTo
  if (!mark || !id || id < 0 || id > mark) return message
  const quote = message.replyPreview
  if (quote?.id === id && quote.isDeleted && quote.type === 'text' && quote.content === '') return message
  const senderName = quote?.senderName || ''
  return { ...message, replyPreview: { id, senderName, type: 'text', content: '', isDeleted: true } }
}
