import { type NameMaps, pickName } from '@/core/nameRules'
import { searchFor } from '@/core/searchFor'
import type { ChatFolder } from '@/i18n/listTexts'
import { t } from '@/i18n/text'
import type { Conversation } from '@/messaging/messages/records'

/** Somebody opened it, but nobody ever wrote in it. */
export function isUnstartedChat(row: Conversation): boolean {
  const { type, isSaved, isService, isPinned, manualUnread, unreadCount, clearedId, unsent } = row
  if (type !== 'private' || isSaved || isService || isPinned || manualUnread || unsent) return false
  return !(unreadCount > 0) && !((clearedId ?? 0) > 0) && !row.lastMessageTime && !row.lastMessageId
}

const IN_FOLDER: Record<ChatFolder, (row: Conversation) => boolean> = {
  all: () => true,
  private: ({ type }) => type === 'private',
  group: ({ type }) => type === 'group',
  unread: ({ unreadCount, manualUnread }) => unreadCount > 0 || manualUnread,
}

export const cleanQuery = (typed: string): string => typed.trim().toLowerCase()

function namesOf({ type, isSaved, name, otherUser }: Conversation, names: NameMaps) {
  const other = type === 'private' ? otherUser : null
  return [isSaved ? t('chats.saved') : name, otherUser?.username, pickName(other?.id, '', names)]
}

/** The chats to list, in the order given. */
export function shownChats(
  rows: readonly Conversation[],
  { folder, query, names }: { folder: ChatFolder; query: string; names: NameMaps },
): Conversation[] {
  const isFound = searchFor(query)
  return rows.filter(
    (row) => !isUnstartedChat(row) && IN_FOLDER[folder](row) && isFound(...namesOf(row, names)),
  )
}
