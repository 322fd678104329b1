// The notices speak the language that the user has chosen, though no screen has asked for it.
import '@/i18n/language'
import { listenToNotices } from '@/platform/notices/noticeEvents'
import { registerPushTask } from '@/platform/notices/pushTask'
import { takePush } from './takePush'
import { takeTouch } from './takeTouch'

// Loading this module prepares the phone for what comes while the app shows no screen.
listenToNotices(takeTouch)
registerPushTask(takePush)
