import { startRingtone, stopRingtone } from '@/platform/sound/ringtone.web'
import type { IncomingCallNotice, OngoingCallNotice } from './noticeTypes'
import { closeNotice, showNotice } from './pageNotice.web'

const tagOf = (conversationId: number) => `ring-${conversationId}`

/** A browser's page that sounds is left running. */
export async function showOngoingCall(_call: OngoingCallNotice | null): Promise<void> {}

export async function showIncomingCall(notice: IncomingCallNotice): Promise<void> {
  const { conversationId, title, text, ring } = notice
  // A browser's notice can't ring.
  if (ring) startRingtone(notice)
  showNotice(tagOf(conversationId), title, { body: text, requireInteraction: ring })
}

export async function cancelIncomingCall(conversationId: number): Promise<void> {
  stopRingtone()
  closeNotice(tagOf(conversationId))
}
