import notifee, { type Event, EventType, type InitialNotification } from 'react-native-notify-kit'
import { cancelIncomingCall } from './callNotices'
import { askLaunch } from './launchActions'
import { stopRingtone } from './ringtone'
import { tellSound } from './soundEvents'

type Touch = Pick<InitialNotification, 'notification' | 'pressAction'>

/** The conversation that rings in the running app. */
let ringing = 0

export const isRinging = (): boolean => ringing !== 0

export function noteRinging(conversationId: number): void {
  ringing = conversationId
}

function takeTouch({ notification, pressAction }: Touch): void {
  const conversationId = Number(notification.data?.conversationId) || 0
  const account = Number(notification.data?.account) || undefined
  const { id } = pressAction
  if (id === 'hang-up') tellSound('onHangupRequested', {})
  else if ((id === 'answer' || id === 'decline') && conversationId === ringing) {
    tellSound('onIncomingAction', { action: id, conversationId, account })
  } else if (id === 'answer' || id === 'open' || id === 'chat') {
    askLaunch({ action: id, conversationId, account })
  }
  if (id !== 'answer' && id !== 'decline') return
  stopRingtone()
  void cancelIncomingCall()
}

function takeEvent({ type, detail }: Event): void {
  const { notification, pressAction } = detail
  const isTouch = type === EventType.PRESS || type === EventType.ACTION_PRESS
  if (isTouch && notification && pressAction) takeTouch({ notification, pressAction })
}

/** Called as the program loads: a notice may have started it. */
export function listenToNotices(): void {
  notifee.onBackgroundEvent(async (event) => takeEvent(event))
  notifee.onForegroundEvent(takeEvent)
  // Without a task that never ends, timers stand still while a call runs in the background.
  notifee.registerForegroundService(() => new Promise(() => {}))
  void notifee.getInitialNotification().then((first) => first && takeTouch(first))
}
