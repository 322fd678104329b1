import { askLaunch } from './launchActions'
import type { MessageNotification } from './noticeTypes'
import { closeNotice, closeNoticesOf, showNotice } from './pageNotice.web'

const tagOf = (conversationId: number) => `chat-${conversationId}`

export async function showMessageNotification(message: MessageNotification): Promise<void> {
  const { conversationId, account, senderName, groupName, text, senderAvatar, sound } = message
  const body = groupName ? `${senderName}: ${text}` : text
  const look = { body, icon: senderAvatar, silent: !sound, data: account }
  showNotice(tagOf(conversationId), groupName || senderName, look, () =>
    askLaunch({ action: 'chat', conversationId, account }),
  )
}

export async function cancelConversationNotification(conversationId: number): Promise<void> {
  closeNotice(tagOf(conversationId))
}

export async function cancelAccountNotifications(account: number): Promise<void> {
  closeNoticesOf(account)
}
