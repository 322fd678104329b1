import { useCall } from '@/calls/callStore'
import { noteRealtimeConnected } from '@/calls/ringing/ringing'
import { shownName } from '@/core/displayNames'
import { usePrefs } from '@/core/prefs'
import type { Message } from '@/core/protocol'
import { absoluteUrl, SERVER_URL } from '@/core/service/serviceAddress'
import { registerSocketHandlers, setSocketAway } from '@/core/service/socket'
import { setPushSignOutHook, setPushTokenChangedHook } from '@/core/session/pushHooks'
import { useAccounts } from '@/core/session/useAccounts'
import { useLangStore } from '@/i18n/language'
import { isMuted } from '@/messaging/channels/channelRules'
import { useChat } from '@/messaging/chats/chatStore'
import { TavikAudio } from '@/platform/calls/tavikAudio'
import { withAudio } from '@/platform/calls/withAudio'
import { foreground } from '@/platform/device/foreground'
import { activeUserId, heldAccounts, noteSignedIn, pushSessions, pushUserId } from './pushAccounts'
import { openPendingTarget, takeLaunch } from './pushLaunch'
import { endPushOf, syncPush, syncPushWhenDue, usePushStatus } from './pushRegistration'
import { isRegistered } from './pushRules'
import { messageNoticeFrom } from './systemNoticeRules'

/** Whether the phone's side alerts for messages while the app is away; the app itself is silent then. */
export function nativeAlertsMessages(): boolean {
  const shows = typeof TavikAudio?.showMessageNotification === 'function'
  return shows && pushUserId() > 0 && isRegistered(usePushStatus.getState().status)
}

let toldAccounts: string | null = null
let toldSession: number | null = null

function mirrorAccounts(): void {
  const accounts = heldAccounts().map(({ user }) => ({
    id: user.id,
    label: user.displayName?.trim() || (user.username ? `@${user.username}` : ''),
  }))
  const text = JSON.stringify(accounts)
  if (text === toldAccounts) return
  toldAccounts = text
  withAudio((audio) => audio.pushSetAccounts?.(text))
}

function mirrorSession(): void {
  const { status } = useChat.getState()
  if (status === 'booting' || status === 'switching') return
  mirrorAccounts()
  const key = activeUserId() || (heldAccounts().length > 0 ? -1 : 0)
  if (key === toldSession) return
  toldSession = key
  withAudio((audio) => audio.pushSetSession?.(key ? SERVER_URL : null, Math.max(key, 0)))
}

function mirrorSocket(): void {
  const connected = useChat.getState().socketConnected
  noteRealtimeConnected(connected)
  withAudio((audio) => audio.setRealtimeConnected?.(connected))
}

function mirrorPrefs(): void {
  const { callSounds, ringVibrate, messageSound, messageVibrate } = usePrefs.getState()
  withAudio((audio) => audio.setNotifyPrefs?.(callSounds, ringVibrate, messageSound, messageVibrate))
}

function cancelNotices(conversationId: number | null): void {
  if (conversationId) withAudio((audio) => audio.cancelConversationNotification?.(conversationId))
}

function noticeMessage(message: Message): void {
  const { status, user, conversations } = useChat.getState()
  if (foreground.isActive() || status !== 'signedIn' || !user) return
  const conversation = conversations.find(({ id }) => id === message.conversationId)
  const now = Date.now()
  const notice = messageNoticeFrom(message, conversation, {
    myId: user.id,
    muted: isMuted(conversation?.mutedUntil ?? null, now),
    now,
    avatarUrl: absoluteUrl,
    nameOf: shownName,
  })
  if (!notice) return
  const { phase, incoming } = useCall.getState()
  const busy = phase !== 'idle' || incoming !== null || user.status === 'busy'
  const silent = busy || !nativeAlertsMessages()
  withAudio((audio) => audio.showMessageNotification?.({ ...notice, silent, account: user.id }))
}

function watchChat(): void {
  let userBefore = pushUserId()
  useChat.subscribe((now, before) => {
    if (now.socketConnected !== before.socketConnected) mirrorSocket()
    if (now.activeConversationId !== before.activeConversationId) cancelNotices(now.activeConversationId)
    const moved = now.status !== before.status || now.user?.id !== before.user?.id
    if (moved && now.status === 'signedIn' && now.user) noteSignedIn(now.user.id)
    if (moved) mirrorSession()
    const user = pushUserId()
    if (user && user !== userBefore) {
      void syncPush()
      openPendingTarget()
    }
    userBefore = user
  })
}

function watchAccounts(): void {
  useAccounts.subscribe(({ list }, before) => {
    if (list === before.list) return
    mirrorSession()
    mirrorAccounts()
    if (list.some(({ id }) => !before.list.some((known) => known.id === id))) void syncPush()
  })
}

function watchForeground(): void {
  setSocketAway(!foreground.isActive())
  foreground.listen((active) => {
    setSocketAway(!active)
    if (!active) return
    takeLaunch()
    cancelNotices(useChat.getState().activeConversationId)
    syncPushWhenDue()
  })
}

let started = false

/** Keeps the phone's side in step, so that notices come while the app is closed. */
export function startPush(): void {
  if (started || !TavikAudio) return
  started = true
  setPushSignOutHook((token, userId) => void endPushOf(token, userId))
  setPushTokenChangedHook(() => {
    if (pushUserId()) void syncPush()
  })

  const mirrorLang = () => withAudio((audio) => audio.setLanguage?.(useLangStore.getState().lang))
  mirrorLang()
  useLangStore.subscribe((now, before) => {
    if (now.lang !== before.lang) mirrorLang()
  })
  mirrorPrefs()
  usePrefs.subscribe((now, before) => {
    const keys = ['callSounds', 'ringVibrate', 'messageSound', 'messageVibrate'] as const
    if (keys.some((key) => now[key] !== before[key])) mirrorPrefs()
  })
  mirrorSocket()
  mirrorSession()
  if (pushSessions().length > 0) void syncPush()

  watchChat()
  watchAccounts()
  withAudio((audio) => {
    audio.addListener?.('onPushToken', () => void syncPush())
    audio.addListener?.('onLaunchAction', takeLaunch)
  })
  takeLaunch()
  watchForeground()
  registerSocketHandlers({
    'message:new': noticeMessage,
    'chat:cleared': ({ conversationId }) => cancelNotices(conversationId),
  })
}
