import type { Mute } from '@/core/protocol'
import { isMuted } from '@/messaging/muteRules'
import { menuIcon } from '@/ui/popover/menuIcon'
import type { PopoverItem } from '@/ui/popover/popoverTypes'

interface Muting {
  mutedUntil: Mute
  /** Tells of the mute that runs. */
  hint: string
  labels: { mute: string; unmute: string }
  /** null minutes are without an end. */
  choices: readonly { minutes: number | null; label: string }[]
  /** 0 ends the mute. */
  mute: (minutes: number | null) => void
}

/** Ends the mute of a chat or server, or leads to how long it can be muted. */
export function muteMenuItem({ mutedUntil, hint, labels, choices, mute }: Muting): PopoverItem {
  if (isMuted(mutedUntil)) {
    return { key: 'unmute', label: labels.unmute, hint, icon: menuIcon('bell'), onPress: () => mute(0) }
  }
  const icon = menuIcon('bell-off')
  const items = choices.map(({ minutes, label }) => ({
    key: String(minutes),
    label,
    icon,
    onPress: () => mute(minutes),
  }))
  return { key: 'mute', label: labels.mute, icon, submenu: { key: 'mute', title: labels.mute, items } }
}
