import type { IncomingCallNotice, MessageNotification } from '@/platform/calls/tavikAudioTypes'
import { askLaunch } from './launchActions'

const open = new Map<string, Notification>()

function close(tag: string): void {
  open.get(tag)?.close()
  open.delete(tag)
}

/** Shown while the page lives but nobody looks at it. */
function show(tag: string, title: string, options: NotificationOptions, onTouch?: () => void): void {
  if (typeof Notification === 'undefined' || Notification.permission !== 'granted') return
  close(tag)
  const notice = new Notification(title, { ...options, tag })
  open.set(tag, notice)
  notice.onclick = () => {
    window.focus()
    close(tag)
    onTouch?.()
  }
}

const RINGING = 'incoming-call'

export const showIncomingCall = ({ title, text, ring }: IncomingCallNotice): void =>
  show(RINGING, title, { body: text, requireInteraction: ring })

export const cancelIncomingCall = (): void => close(RINGING)

export function showMessageNotification(message: MessageNotification): void {
  const { conversationId, account, senderName, groupName, preview, senderAvatar, silent } = message
  const body = groupName && preview ? `${senderName}: ${preview}` : preview
  show(`chat-${conversationId}`, groupName || senderName, { body, icon: senderAvatar, silent }, () =>
    askLaunch({ action: 'chat', conversationId, account }),
  )
}

export const cancelConversationNotification = (conversationId: number): void =>
  close(`chat-${conversationId}`)
