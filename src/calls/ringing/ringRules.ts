import type { CallPhase } from '@/calls/callRules'
import type { Call, IncomingCall } from '@/calls/callState'
import { t } from '@/i18n/text'
import type { IncomingCallNotice } from '@/platform/calls/tavikAudioTypes'

/** waiting: a second call, while one is going on. */
export type RingMode = 'ring' | 'waiting' | 'none'

// Waits and buzzes in turn, in ms.
export const RING_PATTERN = [0, 700, 500]
/** Two short buzzes, then a pause. */
export const WAITING_PATTERN = [0, 120, 160, 120, 2600]

export function ringModeOf(incoming: IncomingCall | null, phase: CallPhase): RingMode {
  if (!incoming) return 'none'
  return phase === 'idle' ? 'ring' : 'waiting'
}

export function noticeKey(mode: RingMode, conversationId: number | null, foreground: boolean): string | null {
  return mode === 'none' || conversationId === null || foreground ? null : `${conversationId}:${mode}`
}

/** Once per ring the notice may take the whole screen. */
export const wantsFullScreen = (mode: RingMode, conversationId: number | null, shownFor: number | null) =>
  mode === 'ring' && conversationId !== null && conversationId !== shownFor

export const ringAnswered = (conversationId: number | null, call: Call | null): boolean =>
  conversationId !== null && call?.scope === 'conv' && call.id === conversationId

export function noticeFor(incoming: IncomingCall, ring: boolean, fullScreen = ring): IncomingCallNotice {
  const { conversationId, callerName, isGroup, groupName, callType } = incoming
  const video = callType === 'video'
  const ringing = isGroup
    ? t('notif.groupCalling', { name: callerName })
    : t(video ? 'notif.incomingVideo' : 'call.incoming')
  return {
    conversationId,
    title: (isGroup && groupName) || callerName,
    text: ring ? ringing : `${ringing} · ${t('notif.waitingHint')}`,
    video,
    ring,
    fullScreen: ring && fullScreen,
    answerLabel: t(ring ? 'call.accept' : 'notif.answerSwitch'),
    declineLabel: t('call.decline'),
    channelName: t('notif.channelCalls'),
  }
}
