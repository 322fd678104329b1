import { registerSocketHandlers } from '@/core/service/socket'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { EventPayload } from '@/messaging/eventPayload'
import { toast } from '@/ui/toast/toast'
import { useChannels } from './channelsStore'
import { timeoutLeftMs, timeoutWhen } from './timeoutRules'

const TOAST_MS = 6000
/** A timer beyond 2^31 ms would fire at once. */
const LONGEST_MS = 2_147_000_000
/** The service's clock may be a little behind. */
const GRACE_MS = 1000

type Moderator = { name?: string } | null | undefined

const nameOf = (by: Moderator) => isolate(by?.name || t('channel.unknownUser'))

const reload = (serverId: number) => {
  const { details, loadServer } = useChannels.getState()
  if (details[serverId]) void loadServer(serverId, { quiet: true })
}

function onTimeout({ serverId, until, by, reason }: EventPayload<'server:timeout'>): void {
  if (!serverId) return
  if (timeoutLeftMs(until) > 0) {
    const told = t('mod.timedOutYou', { name: nameOf(by), time: timeoutWhen(until) })
    const why = reason ? ` (${t('mod.reason', { reason: isolate(reason) })})` : ''
    toast(told + why, '⏳', TOAST_MS)
  } else toast(t('mod.timeoutLifted'), '✅')
  reload(serverId)
}

function onVoiceModerated({ deaf, mute, by }: EventPayload<'server:voice:mod'>): void {
  const key = deaf ? 'mod.deafenedYou' : mute ? 'mod.mutedYou' : 'mod.voiceFreed'
  toast(t(key, { name: nameOf(by) }), deaf || mute ? '🔇' : '🔊')
}

/** By server: the end that the timer waits for, to learn then what the user may do again. */
const ends = new Map<number, { until: string; timer?: ReturnType<typeof setTimeout> }>()

function forget(serverId: number): void {
  clearTimeout(ends.get(serverId)?.timer)
  ends.delete(serverId)
}

function waitFor(serverId: number, until: string): void {
  if (ends.get(serverId)?.until === until) return
  forget(serverId)
  const left = timeoutLeftMs(until)
  if (left === 0 || left > LONGEST_MS) return
  const onEnd = () => {
    ends.delete(serverId)
    reload(serverId)
  }
  ends.set(serverId, { until, timer: setTimeout(onEnd, left + GRACE_MS) })
}

// The channels store forgets its servers when the session ends, and the timers go with them.
useChannels.subscribe(({ details }, before) => {
  if (details === before.details) return
  for (const detail of Object.values(details)) waitFor(detail.id, detail.timeoutUntil ?? '')
  for (const serverId of [...ends.keys()]) if (!details[serverId]) forget(serverId)
})

registerSocketHandlers({ 'server:timeout': onTimeout, 'server:voice:mod': onVoiceModerated })
