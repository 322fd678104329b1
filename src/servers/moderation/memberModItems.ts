import type { ServerDetail, ServerMember, VoicePerson } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { memberName } from '@/messaging/channels/serverRecords'
import { isTimedOut } from '@/messaging/channels/timeoutRules'
import { menuIcon } from '@/ui/popover/menuIcon'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { mayGiveRoles, modActionsFor, TIMEOUT_OPTIONS, voiceLockOf } from './moderationRules'
import { modFailure, voiceLockItem, voiceModItems } from './voiceModItems'

export interface Moderator {
  serverId: number
  detail: ServerDetail | undefined
  myId: number | undefined
  /** Something was done to a member. */
  onChanged: () => void
  openRoles: (member: ServerMember) => void
}

/** What a moderator may do to a member, short of putting them out. */
export function memberModItems(moderator: Moderator, member: ServerMember): PopoverItem[] {
  const { detail, myId, openRoles } = moderator
  const roles: PopoverItem = {
    key: 'roles',
    label: t('mod.roles'),
    icon: menuIcon('shield'),
    onPress: () => openRoles(member),
  }
  return [
    ...(mayGiveRoles(detail, myId) ? [roles] : []),
    ...(modActionsFor(detail, myId, member).timeout ? [timeoutItem(moderator, member)] : []),
    ...voiceItems(moderator, member),
  ]
}

function timeoutItem({ serverId, onChanged }: Moderator, member: ServerMember): PopoverItem {
  const set = async (seconds: number | null) => {
    const isDone = await tellOutcome(api.memberTimeout(serverId, member.userId, seconds), {
      done: seconds ? t('mod.timedOut', { name: isolate(memberName(member)) }) : t('mod.timeoutRemoved'),
      icon: seconds ? '⏳' : '✅',
      ...modFailure(),
    })
    if (isDone) onChanged()
  }
  if (isTimedOut(member)) {
    const label = t('mod.timeoutRemove')
    return { key: 'untimeout', label, icon: menuIcon('clock'), onPress: () => void set(null) }
  }
  const title = t('mod.timeout')
  const items = TIMEOUT_OPTIONS.map(({ key, seconds }) => ({
    key,
    label: t(key),
    onPress: () => void set(seconds),
  }))
  return {
    key: 'timeout',
    label: title,
    icon: menuIcon('clock'),
    danger: true,
    submenu: { key: 'timeout', title, items },
  }
}

function voiceItems({ serverId, detail, myId, onChanged }: Moderator, member: ServerMember): PopoverItem[] {
  const { userId, isBot } = member
  const seat = userId === myId ? undefined : seatOf(detail, userId)
  if (seat) return voiceModItems(serverId, detail, myId, seat, onChanged)
  if (isBot) return []
  // Outside voice a lock can only be taken back.
  const may = modActionsFor(detail, myId, member)
  const lock = voiceLockOf(member)
  const target = { serverId, userId, name: memberName(member), onChanged }
  return [
    ...(may.voiceMute && lock.mute ? [voiceLockItem('mute', true, target)] : []),
    ...(may.voiceDeafen && lock.deaf ? [voiceLockItem('deaf', true, target)] : []),
  ]
}

function seatOf(detail: ServerDetail | undefined, userId: number): VoicePerson | undefined {
  const { voice } = useChannels.getState()
  const rooms = detail?.channels.filter(({ type }) => type === 'voice') ?? []
  return rooms.flatMap(({ id }) => voice[id] ?? []).find((person) => person.userId === userId)
}
