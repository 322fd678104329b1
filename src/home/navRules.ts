import { badgeNum } from '@/messaging/badgeRules'
import { wholeInset } from '@/ui/insets'

/** The height of the bottom bar above its padding. */
export const NAV_ROW_H = 60
export const NAV_MIN_PAD = 6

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

/** What a screen reader says of a tab. */
export const tabLabel = (label: string, count: number): string =>
  count > 0 ? `${label} (${badgeNum(count)})` : label

export const navBottomPad = (inset?: number): number => Math.max(NAV_MIN_PAD, wholeInset(inset))
