import { t, tp } from '@/i18n/text'
import { listenToNotices } from '@/platform/notices/noticeEvents'
import { setNoticeWords } from '@/platform/notices/noticeWords'
import { registerPushTask } from '@/platform/notices/pushTask'

// Loading this module prepares the phone for what comes while the app shows no screen.
setNoticeWords(() => ({
  messages: t('notif.messages'),
  kinds: {
    image: t('chat.photo'),
    album: t('chat.photo'),
    video: t('chat.video'),
    voice: t('chat.voice'),
    file: t('chat.file'),
  },
  newMessage: tp('chat.newMessages', 1),
  you: t('common.you'),
  calls: t('notif.channelCalls'),
  callFrom(name, isGroup, isVideo) {
    if (isGroup) return t('notif.groupCalling', { name })
    return t(isVideo ? 'notif.incomingVideo' : 'call.incoming')
  },
  accept: t('call.accept'),
  decline: t('call.decline'),
}))
listenToNotices()
registerPushTask()
