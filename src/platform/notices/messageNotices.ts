import notifee, { AndroidImportance, AndroidStyle } from 'react-native-notify-kit'
import { noteAlert } from './alertTimes'
import { channelIdFor, noticeText, SMALL_ICON } from './noticeLook'
import type { MessageNotification } from './noticeTypes'

interface Line {
  text: string
  timestamp: number
  person: { name: string; icon?: string }
}

const MOST_LINES = 6
/** By notice: whose it is, and what it shows already. */
const shown = new Map<string, { account: number; lines: Promise<Line[]> }>()

/** A push wakes a program that the system may end soon after. The notice stays, and the next push finds it there. */
async function linesLeft(id: string): Promise<Line[]> {
  const displayed = await notifee.getDisplayedNotifications().catch(() => [])
  const style = displayed.find((left) => left.id === id)?.notification.android?.style
  return style?.type === AndroidStyle.MESSAGING ? (style.messages as Line[]) : []
}

const idOf = (conversationId: number) => `chat-${conversationId}`

const channelFor = ({ sound, vibrate, channelName }: MessageNotification): Promise<string> =>
  notifee.createChannel({
    id: channelIdFor('messages', { sound, vibrate }),
    name: channelName,
    importance: sound || vibrate ? AndroidImportance.HIGH : AndroidImportance.LOW,
    vibration: vibrate,
    ...(sound && { sound: 'default' }),
  })

/** Never rejects. */
export async function showMessageNotification(notice: MessageNotification): Promise<void> {
  const { conversationId, account, senderName, senderAvatar, groupName, sentAt, you } = notice
  const id = idOf(conversationId)
  const line: Line = {
    text: noticeText(notice.text),
    timestamp: sentAt,
    person: { name: senderName, ...(senderAvatar && { icon: senderAvatar }) },
  }
  const before = shown.get(id)?.lines ?? linesLeft(id)
  const lines = before.then((earlier) => [...earlier, line].slice(-MOST_LINES))
  shown.set(id, { account, lines })
  const messages = await lines
  if (notice.sound || notice.vibrate) noteAlert()
  try {
    await notifee.displayNotification({
      id,
      title: noticeText(groupName || senderName),
      body: line.text,
      data: { conversationId: String(conversationId), account: String(account) },
      android: {
        channelId: await channelFor(notice),
        smallIcon: SMALL_ICON,
        pressAction: { id: 'chat', launchActivity: 'default' },
        style: {
          type: AndroidStyle.MESSAGING,
          person: { name: you },
          messages,
          ...(groupName && { title: noticeText(groupName), group: true }),
        },
      },
    })
    // It waits for the sender's picture, and the chat may have been read meanwhile.
    if (!shown.has(id)) await notifee.cancelNotification(id)
  } catch {
    // The user has not allowed notices.
  }
}

export async function cancelConversationNotification(conversationId: number): Promise<void> {
  shown.delete(idOf(conversationId))
  await notifee.cancelNotification(idOf(conversationId)).catch(() => {})
}

/** For an account that leaves this phone: what it was told must not stay to be read. */
export async function cancelAccountNotifications(account: number): Promise<void> {
  for (const [id, notice] of shown) if (notice.account === account) shown.delete(id)
  const displayed = await notifee.getDisplayedNotifications().catch(() => [])
  for (const { id, notification } of displayed) {
    if (!id || notification.data?.account !== String(account)) continue
    await notifee.cancelNotification(id).catch(() => {})
  }
}
