import type { CallPhase } from '@/calls/callRules'
import type { IncomingCall } from '@/calls/callState'
import { noticeKindName } from '@/core/noticeKindName'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { IncomingCallNotice } from '@/platform/notices/noticeTypes'

/** waiting: a second call, while one is going on. */
export type RingMode = 'ring' | 'waiting'

/** Waits and buzzes in turn, in ms: two short buzzes, then a pause. */
export const WAITING_PATTERN = [0, 120, 160, 120, 2600]

export const ringModeOf = (phase: CallPhase): RingMode => (phase === 'idle' ? 'ring' : 'waiting')

interface RingPrefs {
  callSounds: boolean
  ringVibrate: boolean
}

export function noticeFor(
  incoming: Omit<IncomingCall, 'callerId' | 'callerAvatar'>,
  mode: RingMode,
  { callSounds, ringVibrate }: RingPrefs,
): Omit<IncomingCallNotice, 'account' | 'fullScreen'> {
  const { conversationId, callerName, isGroup, groupName, callType } = incoming
  const ring = mode === 'ring'
  const ringing = isGroup
    ? t('notif.groupCalling', { name: isolate(callerName) })
    : t(callType === 'video' ? 'notif.incomingVideo' : 'call.incoming')
  const alert = { sound: ring && callSounds, vibrate: ring && ringVibrate }
  return {
    ...alert,
    conversationId,
    title: (isGroup && groupName) || callerName,
    text: ring ? ringing : `${ringing} · ${t('notif.waitingHint')}`,
    ring,
    answerLabel: t(ring ? 'call.accept' : 'notif.answerSwitch'),
    declineLabel: t('call.decline'),
    channelName: noticeKindName('notif.channelCalls', alert, {
      sound: 'notif.callSound',
      vibrate: 'notif.ringVibrate',
    }),
  }
}
