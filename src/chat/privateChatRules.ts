import type { TextKey } from '@/i18n/text'
import type { Conversation } from '@/messaging/messages/records'

type Chat = Pick<Conversation, 'id' | 'type' | 'isSaved' | 'isService' | 'otherUser'>

/** The user's own chat with a person, when there is one. */
export function privateChatWith(conversations: readonly Chat[], userId: number): number | undefined {
  return conversations.find(
    ({ type, isSaved, isService, otherUser }) =>
      type === 'private' && !isSaved && !isService && otherUser?.id === userId,
  )?.id
}

/** What a list of friends says in place of its rows. */
export function friendsEmptyKey(
  filter: string,
  friendCount: number,
  shownCount: number,
  loadFailed = false,
): TextKey | undefined {
  if (shownCount > 0) return undefined
  if (friendCount === 0) return loadFailed ? 'friends.loadFailed' : 'friends.noFriends'
  return filter === 'online' ? 'friends.noOnline' : 'friends.noMatch'
}
