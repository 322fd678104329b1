import notifee, {
  AndroidCategory,
  AndroidForegroundServiceType,
  AndroidImportance,
  AndroidVisibility,
} from 'react-native-notify-kit'
import { monotonicNow } from '@/platform/device/monotonic'
import { RING_PATTERN, RING_S } from '@/platform/sound/ringPattern'
import { ALERTS_APART_MS, noteAlert, untilAudible } from './alertTimes'
import { channelIdFor, noticeText, SMALL_ICON } from './noticeLook'
import type { IncomingCallNotice, OngoingCallNotice } from './noticeTypes'

const ONGOING = 'ongoing-call'
/** So long a call may still have to do after its end, as to put its page away. */
const AFTERWORK_MS = 10_000
const RINGTONE = 'content://settings/system/ringtone'

const ringId = (conversationId: number) => `ring-${conversationId}`

/** A notice takes a moment to show: one that is taken away before must not stay, least of all ringing. */
let last: Promise<void> = Promise.resolve()

function inTurn(step: () => Promise<void>): Promise<void> {
  last = last.then(step).catch(() => {})
  return last
}

/** Of the running call: the notice that is to stand, and the one that does. */
let wanted: OngoingCallNotice | null = null
let standing: OngoingCallNotice | null = null

/**
 * Android lets the microphone run on in the background only behind such a notice, and behind others no app may
 * begin one: where a call takes the place of another at once, the notice stays and changes its words.
 */
export function showOngoingCall(call: OngoingCallNotice | null): Promise<void> {
  wanted = call
  return inTurn(async () => {
    const next = wanted
    if (next === standing) return
    if (next) await displayOngoing(next, standing === null)
    else await notifee.stopForegroundService()
    standing = next
  })
}

/**
 * The work of that service. For as long as it lasts Android lets timers run behind others, and wakes the app for
 * every frame: one without an end would do so until the program ends.
 */
notifee.registerForegroundService(async () => {
  const afterwork = () => new Promise((resolve) => setTimeout(resolve, AFTERWORK_MS))
  do {
    while (wanted) await afterwork()
    await afterwork()
  } while (wanted)
})

async function displayOngoing(call: OngoingCallNotice, begins: boolean): Promise<void> {
  const { title, text, hangupLabel, channelName } = call
  const channelId = await notifee.createChannel({
    id: ONGOING,
    name: channelName,
    importance: AndroidImportance.LOW,
  })
  await notifee.displayNotification({
    id: ONGOING,
    title: noticeText(title),
    body: noticeText(text),
    android: {
      channelId,
      smallIcon: SMALL_ICON,
      asForegroundService: begins,
      // No other type may stand here than those that app.config.ts gives the service.
      foregroundServiceTypes: [AndroidForegroundServiceType.FOREGROUND_SERVICE_TYPE_MICROPHONE],
      ongoing: true,
      pressAction: { id: 'call', launchActivity: 'default' },
      actions: [{ title: hangupLabel, pressAction: { id: 'hang-up' } }],
    },
  })
}

/** The usual one was made as loud as a ringtone when the program began (`CallChannel.kt`); here it gets its name. */
const channelFor = ({ sound, vibrate, channelName }: IncomingCallNotice): Promise<string> =>
  notifee.createChannel({
    id: channelIdFor('calls', { sound, vibrate }),
    name: channelName,
    importance: AndroidImportance.HIGH,
    vibration: vibrate,
    ...(vibrate && { vibrationPattern: RING_PATTERN }),
    ...(sound && { sound: RINGTONE }),
  })

/** By notice: when and in which channel it was last shown. */
const shown = new Map<string, { channelId: string; at: number }>()

/** It rings by itself: behind others an app gets no say over the phone's sound, and may be held still at any time. */
export const showIncomingCall = (notice: IncomingCallNotice): Promise<void> =>
  inTurn(async () => {
    const { conversationId, account, ring } = notice
    const id = ringId(conversationId)
    const channelId = await channelFor(notice)
    const before = shown.get(id)
    // A push and the running app may tell of a call at once.
    if (before?.channelId === channelId && monotonicNow() < before.at + ALERTS_APART_MS) return
    if (notice.sound || notice.vibrate) {
      await untilAudible()
      noteAlert()
    }
    await notifee.displayNotification({
      id,
      title: noticeText(notice.title),
      body: noticeText(notice.text),
      data: { conversationId: String(conversationId), account: String(account) },
      android: {
        channelId,
        smallIcon: SMALL_ICON,
        category: AndroidCategory.CALL,
        importance: AndroidImportance.HIGH,
        visibility: AndroidVisibility.PUBLIC,
        loopSound: ring,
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
    shown.set(id, { channelId, at: monotonicNow() })
  })

export const cancelIncomingCall = (conversationId: number): Promise<void> =>
  inTurn(() => {
    const id = ringId(conversationId)
    shown.delete(id)
    return notifee.cancelNotification(id)
  })
