import { hasCall, useCall } from '@/calls/callStore'
import { noteRealtimeConnected } from '@/calls/ringing/ringing'
import { shownName } from '@/core/displayNames'
import type { Message } from '@/core/protocol'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { registerSocketHandlers, setSocketAway } from '@/core/service/socket'
import { unlessSeenElsewhere } from '@/core/session/otherLook'
import { setPushSignOutHook, setPushTokenChangedHook } from '@/core/session/pushHooks'
import { useAccounts } from '@/core/session/useAccounts'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { isMuted } from '@/messaging/muteRules'
import { attention, foreground } from '@/platform/device/foreground'
import { onLaunch } from '@/platform/notices/launchActions'
import { cancelConversationNotification } from '@/platform/notices/messageNotices'
import { pushService } from '@/platform/notices/pushService'
import { showMessage } from './messageNotice'
import { messageNoticeFrom } from './messageNoticeRules'
import { noteSignedIn, pushSessions, pushUserId } from './pushAccounts'
import { openPendingTarget, takeLaunch } from './pushLaunch'
import { endPushOf, syncPush, syncPushWhenDue, usePushStatus } from './pushRegistration'
import { isRegistered } from './pushRegistrationRules'

/** Whether the phone's side alerts for messages while the app is away; the app itself is silent then. */
export const nativeAlertsMessages = (): boolean =>
  pushUserId() > 0 && isRegistered(usePushStatus.getState().status)

function cancelNotices(conversationId: number | null): void {
  if (conversationId) void cancelConversationNotification(conversationId)
}

function noticeMessage(message: Message): void {
  const { status, user, conversations } = useChat.getState()
  if (attention.isActive() || status !== 'signedIn' || !user) return
  const conversation = conversations.find(({ id }) => id === message.conversationId)
  const notice = messageNoticeFrom(message, conversation, {
    myId: user.id,
    muted: isMuted(conversation?.mutedUntil),
    now: Date.now(),
    avatarUrl: absoluteUrl,
    nameOf: shownName,
  })
  if (!notice) return
  const busy = hasCall(useCall.getState()) || user.status === 'busy'
  unlessSeenElsewhere(() => void showMessage(notice, user.id, busy || !nativeAlertsMessages()))
}

/** What the user has read on another device needs no notice here. */
function cancelRead({ conversationId, userId }: EventPayload<'message:seen'>): void {
  const row = useChat.getState().conversations.find(({ id }) => id === conversationId)
  if (userId === pushUserId() && row?.unreadCount === 0) cancelNotices(conversationId)
}

function watchChat(): void {
  let userBefore = pushUserId()
  useChat.subscribe((now, before) => {
    if (now.socketConnected !== before.socketConnected) noteRealtimeConnected(now.socketConnected)
    if (now.activeConversationId !== before.activeConversationId) cancelNotices(now.activeConversationId)
    const moved = now.status !== before.status || now.user?.id !== before.user?.id
    if (moved && now.status === 'signedIn' && now.user) noteSignedIn(now.user.id)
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
    if (list.some(({ id }) => !before.list.some((known) => known.id === id))) void syncPush()
  })
}

function watchForeground(): void {
  setSocketAway(!foreground.isActive())
  foreground.listen((active) => setSocketAway(!active))
  attention.listen((active) => {
    if (!active) return
    takeLaunch()
    cancelNotices(useChat.getState().activeConversationId)
    syncPushWhenDue()
  })
}

let started = false

/** Keeps the phone's side in step, so that notices come while the app is closed. */
export function startPush(): void {
  if (started) return
  started = true
  setPushSignOutHook((token, userId) => void endPushOf(token, userId))
  setPushTokenChangedHook(() => {
    if (pushUserId()) void syncPush()
  })
  noteRealtimeConnected(useChat.getState().socketConnected)
  if (pushSessions().length > 0) void syncPush()

  watchChat()
  watchAccounts()
  pushService?.onNewToken(() => void syncPush())
  onLaunch(takeLaunch)
  takeLaunch()
  watchForeground()
  registerSocketHandlers({
    'message:new': noticeMessage,
    'message:seen': cancelRead,
    'conversation:read': ({ conversationId }) => cancelNotices(conversationId),
    'chat:cleared': ({ conversationId }) => cancelNotices(conversationId),
  })
}
