import { AppRegistry } from 'react-native'
import { cancelIncomingCall, showIncomingCall } from './callNotices'
import { showMessageNotification } from './messageNotices'
import { noticeMemory } from './noticeMemory'
import { noticeWords } from './noticeWords'
import { type PushNews, readPush } from './pushReading'
import { startRingtone, stopRingtone } from './ringtone'

/** Then the running app hears of everything by itself. */
let connected = false

export function setRealtimeConnected(isConnected: boolean): void {
  connected = isConnected
}

async function show(news: PushNews): Promise<void> {
  const words = noticeWords()
  const { registered, userId, callSounds } = noticeMemory()
  const account = news.account || userId
  if (!words || !registered.includes(account)) return
  const { conversationId } = news
  if (news.kind === 'callOver') {
    stopRingtone()
    await cancelIncomingCall()
  } else if (news.kind === 'call') {
    const { name, group, video } = news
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
    if (callSounds) startRingtone()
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
      silent: false,
    })
  }
}

/** Runs without a screen when a push wakes the phone. */
export function registerPushTask(): void {
  AppRegistry.registerHeadlessTask(
    'ReactNativeFirebaseMessagingHeadlessTask',
    () => async (push: unknown) => {
      const news = readPush((push as { data?: unknown } | null)?.data)
      if (news && !connected) await show(news)
    },
  )
}
