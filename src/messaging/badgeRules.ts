import type { Channel, Conversation, Server } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { localDigits } from '@/i18n/text'
import { isMuted } from './muteRules'

// What badges tell of unread messages and mentions, on rows and tabs.

const BADGE_MAX = 99

type Counts = Partial<Pick<Conversation, 'unreadCount' | 'mentionCount' | 'mutedUntil'>>

const countsOf = ({ unreadCount, mentionCount }: Counts) => ({
  unread: Number(unreadCount) || 0,
  mentions: Number(mentionCount) || 0,
})

/** Of a muted chat only mentions count, and only while something is unread. */
export function chatBadgeCount(row: Counts, now = serviceNow()): number {
  const { unread, mentions } = countsOf(row)
  return isMuted(row.mutedUntil, now) ? Math.min(unread, mentions) : unread
}

/** A server's mentions count whether or not anything is unread. */
export function serverBadgeCount(server: Counts, now = serviceNow()): number {
  const { unread, mentions } = serverRowCounts(server, now)
  return Math.max(unread, mentions)
}

export function serverRowCounts(server: Counts, now = serviceNow()): { unread: number; mentions: number } {
  const { unread, mentions } = countsOf(server)
  return { unread: isMuted(server.mutedUntil, now) ? 0 : unread, mentions }
}

const sum = (counts: number[]): number => counts.reduce((total, count) => total + count, 0)

export function unreadTotals(
  conversations: readonly Conversation[] | undefined,
  servers: readonly Server[] | undefined,
  now = serviceNow(),
): { dm: number; server: number } {
  const people = (conversations ?? []).filter(({ isSaved, isService }) => !isSaved && !isService)
  return {
    dm: sum(people.map((row) => chatBadgeCount(row, now))),
    server: sum((servers ?? []).map((server) => serverBadgeCount(server, now))),
  }
}

export const badgeNum = (count: number, max = BADGE_MAX): string =>
  count > max ? `${localDigits(max)}+` : localDigits(count)

type ChatRowBadge = { kind: 'count'; muted: boolean } | { kind: 'dot' }

export function chatRowBadge(
  {
    unreadCount,
    manualUnread,
    mutedUntil,
  }: Pick<Conversation, 'unreadCount' | 'manualUnread' | 'mutedUntil'>,
  now = serviceNow(),
): ChatRowBadge | null {
  if (unreadCount > 0) return { kind: 'count', muted: isMuted(mutedUntil, now) }
  return manualUnread ? { kind: 'dot' } : null
}

export function showMentionMark(row: Pick<Conversation, 'mentionCount' | 'unreadCount'>): boolean {
  return Number(row.mentionCount) > 0 && Number(row.unreadCount) > 0
}

export function channelMentionCount(
  channel: Pick<Channel, 'mentionCount' | 'unreadCount'>,
  isOpen: boolean,
): number {
  if (isOpen || !(Number(channel.unreadCount) > 0)) return 0
  return Math.min(BADGE_MAX, Math.max(0, Number(channel.mentionCount) || 0))
}
