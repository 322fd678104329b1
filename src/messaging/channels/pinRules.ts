import type { Message } from '@/messaging/messages/records'

export function canPinMessage(message: Message | null | undefined): boolean {
  if (!message || message.isDeleted || message.type === 'system') return false
  return message.id > 0 && !message.sending && !message.failed
}

export function withPinned(message: Message, pinned: boolean): Message {
  if (Boolean(message.pinned) === pinned) return message
  const { pinned: _was, ...rest } = message
  return pinned ? { ...rest, pinned } : rest
}

/** For the list of a channel's pins. */
export function withoutPin<List extends Message[] | undefined>(
  list: List,
  messageId: number,
): List | Message[] {
  return list?.some(({ id }) => id === messageId) ? list.filter(({ id }) => id !== messageId) : list
}
