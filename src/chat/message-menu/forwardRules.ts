import { searchFor } from '@/core/searchFor'
import { t } from '@/i18n/text'
import { newAlbumId } from '@/media/files/mediaSendRules'
import type { Conversation, Message } from '@/messaging/messages/records'

/** Names as the rows carry them: those that the user has given are not looked at here. */
export const forwardTitle = ({ isSaved, name }: Conversation): string =>
  isSaved ? t('chats.saved') : (name ?? '')

/** The chats that the user can write in, in the order of these ids; others come last. */
export function forwardTargets(
  rows: readonly Conversation[],
  typed: string,
  order: readonly number[],
): Conversation[] {
  const isFound = searchFor(typed)
  const places = new Map(order.map((id, place) => [id, place]))
  const placeOf = ({ id }: Conversation) => places.get(id) ?? order.length
  return rows
    .filter((row) => !row.isService && !row.otherUser?.isSystem && isFound(forwardTitle(row)))
    .sort((a, b) => placeOf(a) - placeOf(b))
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
