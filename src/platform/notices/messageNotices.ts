import notifee, { AndroidImportance, AndroidStyle } from 'react-native-notify-kit'
import type { MessageNotification } from '@/platform/calls/tavikAudioTypes'
import { noticeText, SMALL_ICON } from './noticeLook'
import { noticeMemory } from './noticeMemory'
import { noticeWords } from './noticeWords'

interface Line {
  text: string
  timestamp: number
  person: { name: string; icon?: string }
}

const MOST_LINES = 6
/** By notice: what it shows already. */
const shown = new Map<string, Line[]>()

const idOf = (conversationId: number) => `chat-${conversationId}`

/** A channel's sound is fixed once it is made, so each way to be alerted has its own. */
async function channelFor(silent: boolean, name: string): Promise<string> {
  const { messageSound, messageVibrate } = noticeMemory()
  const sound = messageSound && !silent
  const vibration = messageVibrate && !silent
  return notifee.createChannel({
    id: `messages-${sound ? 'sound' : 'quiet'}-${vibration ? 'buzz' : 'still'}`,
    name,
    importance: sound || vibration ? AndroidImportance.HIGH : AndroidImportance.LOW,
    vibration,
    ...(sound && { sound: 'default' }),
  })
}

export async function showMessageNotification(notice: MessageNotification): Promise<void> {
  const words = noticeWords()
  if (!words) return
  const { conversationId, senderName, senderAvatar, groupName, kind, preview, sentAt, silent } = notice
  const id = idOf(conversationId)
  const line: Line = {
    text: noticeText(preview || words.kinds[kind] || words.newMessage),
    timestamp: sentAt,
    person: { name: senderName || words.newMessage, ...(senderAvatar && { icon: senderAvatar }) },
  }
  const messages = [...(shown.get(id) ?? []), line].slice(-MOST_LINES)
  shown.set(id, messages)
  await notifee.displayNotification({
    id,
    title: noticeText(groupName || senderName),
    body: line.text,
    data: { conversationId: String(conversationId), account: String(notice.account) },
    android: {
      channelId: await channelFor(silent, words.messages),
      smallIcon: SMALL_ICON,
      pressAction: { id: 'chat', launchActivity: 'default' },
      style: {
        type: AndroidStyle.MESSAGING,
        person: { name: words.you },
        messages,
        ...(groupName && { title: noticeText(groupName), group: true }),
      },
    },
  })
}

export async function cancelConversationNotification(conversationId: number): Promise<void> {
  shown.delete(idOf(conversationId))
  await notifee.cancelNotification(idOf(conversationId))
}
