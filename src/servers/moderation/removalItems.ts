import type { ServerDetail } from '@/core/protocol'
import { t } from '@/i18n/text'
import { can, P } from '@/messaging/channels/permissionRules'
import { menuIcon } from '@/ui/popover/menuIcon'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import type { Removal } from '../RemovalDialog'

const REMOVALS = [
  { kind: 'kick', right: P.KICK_MEMBERS, label: 'srv.manage.kick', icon: 'user-minus' },
  { kind: 'ban', right: P.BAN_MEMBERS, label: 'srv.manage.ban', icon: 'block' },
] as const

/** To put somebody out of a server, as far as the user has the right to. */
export const removalItems = (
  detail: ServerDetail | undefined,
  person: Omit<Removal, 'kind'>,
  onRemove: (removal: Removal) => void,
): PopoverItem[] =>
  REMOVALS.filter(({ right }) => can(detail, right)).map(({ kind, label, icon }) => ({
    key: kind,
    label: t(label),
    icon: menuIcon(icon),
    danger: true,
    onPress: () => onRemove({ kind, ...person }),
  }))
