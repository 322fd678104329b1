import type { ServerDetail, VoicePerson } from '@/core/protocol'
import { api } from '@/core/service/api'
import { MOD_ERRORS } from '@/i18n/codeTexts'
import { isolate } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { voiceName } from '@/messaging/channels/serverRecords'
import { menuIcon } from '@/ui/popover/menuIcon'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { modActionsFor, type VoiceLock, voiceLockOf } from './moderationRules'

type LockKind = keyof VoiceLock

const KINDS = {
  mute: {
    key: 'vmute',
    label: 'mod.serverMute',
    icon: 'mic-off',
    closed: 'mod.mutedDone',
    open: 'mod.unmutedDone',
  },
  deaf: {
    key: 'vdeaf',
    label: 'mod.serverDeafen',
    icon: 'headset-off',
    closed: 'mod.deafenedDone',
    open: 'mod.undeafenedDone',
  },
} as const satisfies Record<
  LockKind,
  { key: string; label: TextKey; icon: string; closed: TextKey; open: TextKey }
>

export const modFailure = () => ({ failed: t('mod.errFailed'), failedIcon: '⚠️', codes: MOD_ERRORS })

interface Target {
  serverId: number
  userId: number
  name: string
  onChanged?: () => void
}

/** Closes somebody's microphone or sound in the whole server, or opens it again. */
export function voiceLockItem(kind: LockKind, isLocked: boolean, target: Target): PopoverItem {
  const { key, label, icon, closed, open } = KINDS[kind]
  const { serverId, userId, name, onChanged } = target
  const change = async () => {
    const body = kind === 'mute' ? { mute: !isLocked } : { deaf: !isLocked }
    const isDone = await tellOutcome(api.memberVoice(serverId, userId, body), {
      done: t(isLocked ? open : closed, { name: isolate(name) }),
      icon: isLocked ? '🔊' : '🔇',
      ...modFailure(),
    })
    if (isDone) onChanged?.()
  }
  return {
    key,
    label: t(label),
    icon: menuIcon(icon),
    checked: isLocked,
    onPress: () => void change(),
  }
}

/** For somebody who sits in a voice channel. */
export function voiceModItems(
  serverId: number,
  detail: ServerDetail | undefined,
  myId: number | undefined,
  person: VoicePerson,
  onChanged?: () => void,
): PopoverItem[] {
  if (person.bot) return []
  const { userId } = person
  const name = voiceName(person)
  const may = modActionsFor(detail, myId, { userId })
  const lock = voiceLockOf(person)
  const target = { serverId, userId, name, onChanged }
  return [
    ...(may.voiceMute ? [voiceLockItem('mute', lock.mute, target)] : []),
    ...(may.voiceDeafen ? [voiceLockItem('deaf', lock.deaf, target)] : []),
  ]
}
