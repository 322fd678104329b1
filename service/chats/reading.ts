import type { Service } from '../base/service'
import type { Account, Chat } from '../base/world'
import { markRead, messageIn } from './messageStore'

/** Marks a chat read up to a message and tells it, unless the reader keeps that private. */
export function readUpTo(service: Service, chat: Chat, reader: Account, messageId: number): void {
  const seat = chat.members.get(reader.user.id)
  if (!seat || !messageIn(chat, messageId)) return
  const isNew = messageId > seat.readId || seat.manualUnread
  markRead(service.world, chat, reader.user.id, messageId)
  if (!isNew) return
  const payload = { conversationId: chat.id, messageId, userId: reader.user.id }
  service.live.tell(
    reader.user.readReceipts ? chat.members.keys() : [reader.user.id],
    'message:seen',
    payload,
  )
}
