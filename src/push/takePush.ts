import { endRing } from '@/calls/ringing/ringing'
import { noticeFor } from '@/calls/ringing/ringRules'
import { pause } from '@/core/pause'
import { getPrefs } from '@/core/prefs'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { emit, endIfSilent, getSocket, registerSocketHandlers } from '@/core/service/socket'
import { accountIndex, loadAccounts, storedSession } from '@/core/session/heldAccounts'
import { foreground } from '@/platform/device/foreground'
import { cancelIncomingCall, showIncomingCall } from '@/platform/notices/callNotices'
import { isVoiceRunning } from '@/platform/voice/pageVoice'
import { followRing } from './followRing'
import { showMessage } from './messageNotice'
import { readPush } from './readPush'

/** Who waits longer for an answer has lost the connection in a sleep, and does not know yet. */
const ANSWER_MS = 2000

const isInFront = (account: number) => account === accountIndex().active

/** Wait for a sign of life from the service. */
const waiting = new Set<() => void>()

registerSocketHandlers({ 'call:state': () => waiting.forEach((hear) => hear()) })

/** Whether the running app hears by itself of all that comes for the account in front. */
async function appHears(conversationId: number): Promise<boolean> {
  const line = getSocket()?.id
  if (!emit('call:queryParticipants', { conversationId })) return false
  let hear = () => {}
  const answer = new Promise<boolean>((resolve) => (hear = () => resolve(true)))
  waiting.add(hear)
  const hears = await Promise.race([answer, pause(ANSWER_MS)])
  waiting.delete(hear)
  // A call can be answered only over a line that lives, so a dead one ends. Its last words may have come in just after
  // the question: half the time without any is enough.
  if (!hears) endIfSilent(ANSWER_MS / 2)
  // A connection that was made anew has missed what came before.
  return hears === true && getSocket()?.id === line
}

/** Tells of what the service pushes. It also runs in a program without a screen. */
export async function takePush(data: unknown): Promise<void> {
  const news = readPush(data)
  if (!news) return
  await loadAccounts()
  const account = news.account || (accountIndex().active ?? 0)
  if (!storedSession(account)) return
  const { conversationId } = news
  if (isInFront(account) && (foreground.isActive() || (await appHears(conversationId)))) return
  if (news.kind === 'callOver') {
    endRing(conversationId)
    await cancelIncomingCall(conversationId)
  } else if (news.kind === 'call') {
    const { name, group, video } = news
    const call = {
      conversationId,
      callerName: name,
      isGroup: group !== '',
      groupName: group,
      callType: video ? ('video' as const) : ('audio' as const),
    }
    const mode = isVoiceRunning() ? 'waiting' : 'ring'
    await showIncomingCall({ ...noticeFor(call, mode, getPrefs()), account, fullScreen: mode === 'ring' })
    await followRing(conversationId, account)
  } else {
    const { name, group, preview, avatar, messageKind } = news
    const message = {
      conversationId,
      senderName: name,
      senderAvatar: absoluteUrl(avatar) ?? '',
      groupName: group,
      kind: messageKind,
      preview,
      sentAt: Date.now(),
    }
    await showMessage(message, account, isVoiceRunning())
  }
}
