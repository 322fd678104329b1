import { noticeKindName } from '@/core/noticeKindName'
import { getPrefs } from '@/core/prefs'
import { t, type TextKey, tp } from '@/i18n/text'
import { showMessageNotification } from '@/platform/notices/messageNotices'
import type { MessageNotice } from './messageNoticeRules'

/** For a message whose text is not shown, by its kind. */
const KINDS: Record<string, TextKey | undefined> = {
  image: 'chat.photo',
  album: 'chat.photo',
  video: 'chat.video',
  voice: 'chat.voice',
  file: 'chat.file',
}

type Shown = Pick<
  MessageNotice,
  'conversationId' | 'senderName' | 'senderAvatar' | 'groupName' | 'preview' | 'sentAt'
>

export function showMessage(
  message: Shown & { kind: string },
  account: number,
  silent: boolean,
): Promise<void> {
  const { kind, preview, senderName, ...notice } = message
  const { messageSound, messageVibrate } = getPrefs()
  const named = KINDS[kind]
  const unnamed = tp('chat.newMessages', 1)
  const alert = { sound: messageSound && !silent, vibrate: messageVibrate && !silent }
  return showMessageNotification({
    ...notice,
    ...alert,
    account,
    senderName: senderName || unnamed,
    text: preview || (named ? t(named) : unnamed),
    channelName: noticeKindName('notif.messages', alert, {
      sound: 'notif.messageSound',
      vibrate: 'notif.messageVibrate',
    }),
    you: t('common.you'),
  })
}
