import type { Conversation } from '@/messaging/messages/records'

type Chat = Pick<Conversation, 'id' | 'type' | 'isSaved' | 'isService' | 'otherUser'>

/** The user's own chat with a person, when there is one. */
export function privateChatWith(conversations: readonly Chat[], userId: number): number | undefined {
  return conversations.find(
    ({ type, isSaved, isService, otherUser }) =>
      type === 'private' && !isSaved && !isService && otherUser?.id === userId,
  )?.id
}
