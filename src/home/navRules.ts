import type { Conversation, Server } from '@/core/protocol'
import { localDigits } from '@/i18n/text'
import { isMuted } from '@/messaging/muteRules'
import { wholeInset } from '@/ui/insets'

/** The height of the bottom bar above its padding. */
export const NAV_ROW_H = 60
export const NAV_MIN_PAD = 6
const BADGE_MAX = 99

/** The idle tabs share the room that the active one leaves. */
export const TAB_SLOT_IDLE = {
  flexGrow: 1,
  flexShrink: 1,
  flexBasis: 'auto',
  width: 0,
  minWidth: 36,
} as const
export const TAB_SLOT_ACTIVE = { flexGrow: 0, flexShrink: 1, flexBasis: 'auto', minWidth: 0 } as const

export const navButtons = () => ['dm', 'channels', 'games', 'me'] as const

export type NavButton = ReturnType<typeof navButtons>[number]

type Counts = Partial<Pick<Conversation, 'unreadCount' | 'mentionCount' | 'mutedUntil'>>

const countsOf = ({ unreadCount, mentionCount }: Counts) => ({
  unread: Number(unreadCount) || 0,
  mentions: Number(mentionCount) || 0,
})

/** Of a muted chat only mentions count, and only while something is unread. */
export function chatBadgeCount(row: Counts, now = Date.now()): number {
  const { unread, mentions } = countsOf(row)
  return isMuted(row.mutedUntil, now) ? Math.min(unread, mentions) : unread
}

/** A server's mentions count whether or not anything is unread. */
export function serverBadgeCount(server: Counts, now = Date.now()): number {
  const { unread, mentions } = serverRowCounts(server, now)
  return Math.max(unread, mentions)
}

export function serverRowCounts(server: Counts, now = Date.now()): { unread: number; mentions: number } {
  const { unread, mentions } = countsOf(server)
  return { unread: isMuted(server.mutedUntil, now) ? 0 : unread, mentions }
}

const sum = (counts: number[]): number => counts.reduce((total, count) => total + count, 0)

export function unreadTotals(
  conversations: readonly Conversation[] | undefined,
  servers: readonly Server[] | undefined,
  now = Date.now(),
): { dm: number; server: number } {
  const people = (conversations ?? []).filter(({ isSaved, isService }) => !isSaved && !isService)
  return {
    dm: sum(people.map((row) => chatBadgeCount(row, now))),
    server: sum((servers ?? []).map((server) => serverBadgeCount(server, now))),
  }
}

export const badgeNum = (count: number, max = BADGE_MAX): string =>
  count > max ? `${localDigits(max)}+` : localDigits(count)

/** What a screen reader says of a tab. */
export const tabLabel = (label: string, count: number): string =>
  count > 0 ? `${label} (${badgeNum(count)})` : label

export const navBottomPad = (inset?: number): number => Math.max(NAV_MIN_PAD, wholeInset(inset))
