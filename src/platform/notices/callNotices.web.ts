import { startRingtone, stopRingtone } from '@/platform/sound/ringtone.web'
import type { IncomingCallNotice } from './noticeTypes'
import { closeNotice, showNotice } from './pageNotice.web'

const tagOf = (conversationId: number) => `ring-${conversationId}`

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
