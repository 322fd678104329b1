import { readId } from '@/core/unknownValues'
import type { Message } from '@/messaging/messages/records'

/** Whose profile a row may open; null for the user's own rows and for what no person wrote. */
export function senderProfileId(
  message: Message | null | undefined,
  myId: number | null | undefined,
  { service = false }: { service?: boolean } = {},
): number | null {
  if (!message || service || message.type === 'system') return null
  const { webhook, bot } = Object(message.meta) as Record<string, unknown>
  if (message.webhook || webhook || bot || message.senderIsBot || message.botApp) return null
  const sender = readId(message.senderId)
  if (!sender) return null
  return myId != null && sender === Number(myId) ? null : sender
}
