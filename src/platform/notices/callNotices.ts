import notifee, {
  AndroidCategory,
  AndroidForegroundServiceType,
  AndroidImportance,
  AndroidVisibility,
} from 'react-native-notify-kit'
import type { CallSoundStart, IncomingCallNotice } from '@/platform/calls/tavikAudioTypes'
import { noticeText, SMALL_ICON } from './noticeLook'

const ONGOING = 'ongoing-call'
const RINGING = 'incoming-call'
/** While the app is closed nothing else may tell that the caller has given up. */
export const RING_S = 45

/** Android lets the microphone run on in the background only behind such a notice. */
export async function showOngoingCall(call: CallSoundStart): Promise<void> {
  const channelId = await notifee.createChannel({
    id: ONGOING,
    name: call.notificationChannel ?? call.notificationTitle,
    importance: AndroidImportance.LOW,
  })
  await notifee.displayNotification({
    id: ONGOING,
    title: noticeText(call.notificationTitle),
    body: noticeText(call.notificationText),
    android: {
      channelId,
      smallIcon: SMALL_ICON,
      asForegroundService: true,
      // No other type may stand here than those that app.config.ts gives the service.
      foregroundServiceTypes: [AndroidForegroundServiceType.FOREGROUND_SERVICE_TYPE_MICROPHONE],
      ongoing: true,
      pressAction: { id: 'call', launchActivity: 'default' },
      actions: [{ title: call.hangupLabel, pressAction: { id: 'hang-up' } }],
    },
  })
}

export const endOngoingCall = (): Promise<void> => notifee.stopForegroundService()

export async function showIncomingCall(notice: IncomingCallNotice): Promise<void> {
  const { conversationId, account = 0, ring } = notice
  // The ringtone is the app's own: the notice itself makes no sound.
  const channelId = await notifee.createChannel({
    id: RINGING,
    name: notice.channelName,
    importance: AndroidImportance.HIGH,
    vibration: false,
  })
  await notifee.displayNotification({
    id: RINGING,
    title: noticeText(notice.title),
    body: noticeText(notice.text),
    data: { conversationId: String(conversationId), account: String(account) },
    android: {
      channelId,
      smallIcon: SMALL_ICON,
      category: AndroidCategory.CALL,
      importance: AndroidImportance.HIGH,
      visibility: AndroidVisibility.PUBLIC,
      ongoing: ring,
      autoCancel: false,
      timeoutAfter: RING_S * 1000,
      pressAction: { id: 'open', launchActivity: 'default' },
      ...(notice.fullScreen && { fullScreenAction: { id: 'open', launchActivity: 'default' } }),
      actions: [
        { title: notice.answerLabel, pressAction: { id: 'answer', launchActivity: 'default' } },
        { title: notice.declineLabel, pressAction: { id: 'decline' } },
      ],
    },
  })
}

export const cancelIncomingCall = (): Promise<void> => notifee.cancelNotification(RINGING)
