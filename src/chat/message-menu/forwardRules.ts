import { searchFor } from '@/core/searchFor'
import { t } from '@/i18n/text'
import { newAlbumId } from '@/media/files/mediaSendRules'
import type { Conversation, Message } from '@/messaging/messages/records'

/** Names as the rows carry them: those that the user has given are not looked at here. */
export const forwardTitle = ({ isSaved, name }: Conversation): string =>
  isSaved ? t('chats.saved') : (name ?? '')

/** The chats that the user can write in, in the order given. */
export function forwardTargets(rows: readonly Conversation[], typed: string): Conversation[] {
  const isFound = searchFor(typed)
  return rows.filter((row) => !row.isService && !row.otherUser?.isSystem && isFound(forwardTitle(row)))
}

/** The messages as they are sent on. A copied album is one of its own, or it would melt into one beside it. */
export function copiesOf(messages: readonly Message[]): Message[] {
  const albums = new Map<string, string>()
  return messages.map((message) => {
    if (!message.albumId) return message
    const albumId = albums.get(message.albumId) ?? newAlbumId()
    albums.set(message.albumId, albumId)
    return { ...message, albumId }
  })
}
