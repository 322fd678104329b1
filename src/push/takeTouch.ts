import { takeRingTouch } from '@/calls/ringing/ringing'
import { cancelIncomingCall } from '@/platform/notices/callNotices'
import { askLaunch } from '@/platform/notices/launchActions'
import type { NoticeTouch } from '@/platform/notices/noticeTypes'
import { rejectCall } from './rejectCall'

/** Does what a touched notice, or one of its buttons, asks for. */
export async function takeTouch(touch: NoticeTouch): Promise<void> {
  const { action, conversationId, account } = touch
  if (action !== 'chat' && takeRingTouch(touch)) return
  if (action !== 'decline') askLaunch(touch)
  if (action === 'answer' || action === 'decline') await cancelIncomingCall(conversationId)
  if (action === 'decline') await rejectCall(conversationId, account)
}
