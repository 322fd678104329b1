import { AppRegistry } from 'react-native'
import { startRingtone, stopRingtone } from '@/platform/sound/ringtone'
import { isVoiceRunning } from '@/platform/voice/pageVoice'
import { cancelIncomingCall, showIncomingCall } from './callNotices'
import { showMessageNotification } from './messageNotices'
import { isRinging } from './noticeEvents'
import { noticeMemory } from './noticeMemory'
import { noticeWords } from './noticeWords'
import { type PushNews, readPush } from './pushReading'

/** So soon behind the connection the app hears of a call that still rings. */
const HEARS_MS = 3000
/** A phone that slept has not noticed yet that its connection is lost. */
const WAKES_MS = 1000

/** Then the running app hears by itself of all that comes for the account in front. */
let connected = false
let losses = 0

/** The call that a push made the phone ring for. */
let rung: { conversationId: number; account: number } | null = null

async function endRing(): Promise<void> {
  rung = null
  stopRingtone()
  await cancelIncomingCall()
}

export function setRealtimeConnected(isConnected: boolean): void {
  connected = isConnected
  if (!connected) losses += 1
  const before = rung
  if (!connected || !before) return
  setTimeout(() => {
    const isOurs = rung === before && before.account === noticeMemory().userId
    // The caller has given up meanwhile.
    if (isOurs && !isRinging()) void endRing().catch(() => {})
  }, HEARS_MS)
}

async function appHears(): Promise<boolean> {
  const before = losses
  if (connected) await new Promise((resolve) => setTimeout(resolve, WAKES_MS))
  return connected && losses === before
}

async function show(news: PushNews): Promise<void> {
  const words = noticeWords()
  const { registered, userId, callSounds } = noticeMemory()
  const account = news.account || userId
  if (!words || !registered.includes(account)) return
  if (account === userId && (await appHears())) return
  const { conversationId } = news
  if (news.kind === 'callOver') {
    const isAnother = rung ? rung.conversationId !== conversationId : isRinging()
    if (!isAnother) await endRing()
  } else if (news.kind === 'call') {
    const { name, group, video } = news
    rung = { conversationId, account }
    await showIncomingCall({
      conversationId,
      account,
      title: group || name,
      text: words.callFrom(name, group !== '', video),
      video,
      ring: true,
      fullScreen: true,
      answerLabel: words.accept,
      declineLabel: words.decline,
      channelName: words.calls,
    })
    if (callSounds && !isVoiceRunning()) startRingtone()
  } else {
    const { name, group, preview, messageId, avatar, messageKind } = news
    await showMessageNotification({
      conversationId,
      account,
      messageId,
      senderName: name,
      senderAvatar: avatar,
      groupName: group,
      kind: messageKind,
      preview,
      sentAt: Date.now(),
      silent: isVoiceRunning(),
    })
  }
}

/** Runs without a screen when a push wakes the phone. */
export function registerPushTask(): void {
  AppRegistry.registerHeadlessTask(
    'ReactNativeFirebaseMessagingHeadlessTask',
    () => async (push: unknown) => {
      const news = readPush((push as { data?: unknown } | null)?.data)
      if (news) await show(news)
    },
  )
}
