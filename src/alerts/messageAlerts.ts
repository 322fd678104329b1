import { hasCall, useCall } from '@/calls/callStore'
import { getPrefs } from '@/core/prefs'
import type { Message } from '@/core/protocol'
import { registerSocketHandlers } from '@/core/service/socket'
import { unlessSeenElsewhere } from '@/core/session/otherLook'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { isMuted } from '@/messaging/muteRules'
import { attention, foreground } from '@/platform/device/foreground'
import { vibrator } from '@/platform/device/vibrator'
import { playCue } from '@/platform/sound/cues'
import { nativeAlertsMessages } from '@/push/pushHost'
import {
  channelMessageAlerts,
  chatMessageAlerts,
  createNotifyOnce,
  isCallStartLine,
  mentionAlerts,
  planAlert,
} from './alertRules'

const VIBRATION_MS = 45

// Both belong to the device: they outlive the account.
let lastAlertAt = 0
const isFirst = createNotifyOnce()

export function playMessagePop(): void {
  playCue('message')
}

function alertNow(): void {
  const plan = planAlert(getPrefs(), Date.now(), lastAlertAt)
  if (!plan) return
  lastAlertAt = plan.at
  unlessSeenElsewhere(() => {
    if (plan.sound) playMessagePop()
    if (plan.vibrate) vibrator.vibrate(VIBRATION_MS)
  })
}

function circumstances(senderId: number, onScreen: boolean) {
  const { user } = useChat.getState()
  return {
    isOwn: senderId === user?.id,
    busy: user?.status === 'busy',
    onScreen: onScreen && attention.isActive(),
    inCall: hasCall(useCall.getState()),
  }
}

function onChatMessage({ conversationId, senderId, type, content }: Message): void {
  const { conversations, activeConversationId } = useChat.getState()
  const mayAlert = chatMessageAlerts({
    ...circumstances(senderId, activeConversationId === conversationId),
    muted: isMuted(conversations.find((row) => row.id === conversationId)?.mutedUntil),
    callStart: isCallStartLine(type, content),
  })
  // In the background the phone's own notice sounds.
  if (mayAlert && (foreground.isActive() || !nativeAlertsMessages())) alertNow()
}

function onChannelActivity({
  serverId,
  channelId,
  senderId,
  messageId,
  light,
}: EventPayload<'channel:activity'>): void {
  if (!serverId || !channelId) return
  const { servers, details, activeChannelId } = useChannels.getState()
  const server = servers.find(({ id }) => id === serverId)
  const channel = details[serverId]?.channels.find(({ id }) => id === channelId)
  const mayAlert = channelMessageAlerts({
    ...circumstances(senderId, activeChannelId === channelId),
    light: Boolean(light),
    channelMuted: isMuted(channel ? channel.mutedUntil : server?.mutedChannels?.[channelId]),
    serverMuted: isMuted(server?.mutedUntil ?? details[serverId]?.mutedUntil),
  })
  if (mayAlert && isFirst(messageId)) alertNow()
}

registerSocketHandlers({
  'message:new': onChatMessage,
  'channel:activity': onChannelActivity,
  'mention:new': ({ serverId, channelId, senderId, messageId }) => {
    if (!serverId || !channelId) return
    const onScreen = useChannels.getState().activeChannelId === channelId
    if (mentionAlerts(circumstances(senderId, onScreen)) && isFirst(messageId)) alertNow()
  },
})
