import { type NameMaps, pickName } from '@/core/nameRules'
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

function matches(row: Conversation, query: string, names: NameMaps): boolean {
  const other = row.type === 'private' ? row.otherUser : null
  const ways = [
    row.isSaved ? t('chats.saved') : row.name,
    row.otherUser?.username,
    pickName(other?.id, '', names),
  ]
  return ways.some((way) => way?.toLowerCase().includes(query))
}

/** The chats to list, in the order given. */
export function shownChats(
  rows: readonly Conversation[],
  { folder, query, names }: { folder: ChatFolder; query: string; names: NameMaps },
): Conversation[] {
  return rows.filter(
    (row) => !isUnstartedChat(row) && IN_FOLDER[folder](row) && (!query || matches(row, query, names)),
  )
}
