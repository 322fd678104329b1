import type { TextKey } from './text'

export const FOLDER_KEYS = {
  all: 'chats.folderAll',
  private: 'chats.folderPrivate',
  group: 'chats.folderGroups',
  unread: 'chats.folderUnread',
} as const satisfies Record<string, TextKey>

export type ChatFolder = keyof typeof FOLDER_KEYS

/** How long a chat can be muted; null is without an end. */
export const MUTE_CHOICES = [
  { minutes: 15, key: 'chats.mute15m' },
  { minutes: 60, key: 'chats.mute1h' },
  { minutes: 180, key: 'chats.mute3h' },
  { minutes: 480, key: 'chats.mute8h' },
  { minutes: 1440, key: 'chats.mute24h' },
  { minutes: null, key: 'chats.muteUntilOn' },
] as const satisfies { minutes: number | null; key: TextKey }[]

/** What clearing a history does: `self` is a chat that nobody else reads. */
export const clearHistoryKey = (chat: 'self' | 'group' | 'private', forEveryone: boolean) => {
  if (chat === 'self') return 'chats.clearBodySelf'
  if (chat === 'group') return forEveryone ? 'chats.clearBodyGroupAll' : 'chats.clearBodyGroup'
  return forEveryone ? 'chats.clearBodyPrivateAll' : 'chats.clearBodyPrivate'
}
