import { serviceNow } from '@/core/serviceTime'
import { formatLastSeen } from '@/i18n/format'
import { t, tp } from '@/i18n/text'
import type { Conversation } from '@/messaging/messages/records'
import { typingLabel } from '@/messaging/messages/systemEventText'

export interface ChatStatus {
  /** What is told; a new kind fades in. */
  kind: 'official' | 'typing' | 'saved' | 'members' | 'busy' | 'online' | 'away'
  text: string
}

interface StatusFacts {
  isGroup: boolean
  isSaved: boolean
  readOnly: boolean
  memberCount: number
  other: Pick<NonNullable<Conversation['otherUser']>, 'isOnline' | 'status' | 'lastSeen'> | null
}

/** The line under a chat's title; null while nothing is known. */
export function chatStatus(
  chat: StatusFacts,
  typists: readonly string[],
  now = serviceNow(),
): ChatStatus | null {
  const { isGroup, isSaved, readOnly, memberCount, other } = chat
  if (readOnly) return { kind: 'official', text: t('chat.tavikOfficial') }
  if (typists.length > 0) {
    return { kind: 'typing', text: isGroup ? typingLabel(typists) : t('chat.typing') }
  }
  if (isSaved) return { kind: 'saved', text: t('chat.savedHint') }
  if (isGroup) return { kind: 'members', text: tp('chat.memberCount', memberCount) }
  if (!other) return null
  if (!other.isOnline) {
    return { kind: 'away', text: t('chat.lastSeen', { when: formatLastSeen(other.lastSeen, now) }) }
  }
  return other.status === 'busy'
    ? { kind: 'busy', text: t('chat.busy') }
    : { kind: 'online', text: t('status.online') }
}
