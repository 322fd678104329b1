import notifee, { type Event, EventType, type InitialNotification } from 'react-native-notify-kit'
import { stopRingtone } from '@/platform/sound/ringtone'
import { tellSound } from '@/platform/sound/soundEvents'
import { cancelIncomingCall } from './callNotices'
import { askLaunch } from './launchActions'

type Touch = Pick<InitialNotification, 'notification' | 'pressAction'>

const START_MS = 10_000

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

/** The touch that started the program, while it may still come as an event, too. */
let first: Touch | null = null

async function takeFirst(): Promise<void> {
  const touch: Partial<Touch> | null = await notifee.getInitialNotification()
  const { notification, pressAction } = touch ?? {}
  // Without an action it was touched in an earlier run, whose screen the phone has brought back.
  if (!notification || !pressAction) return
  first = { notification, pressAction }
  takeTouch(first)
  setTimeout(() => (first = null), START_MS)
}

/** Called as the program loads: a notice may have started it. */
export function listenToNotices(): void {
  const started = takeFirst().catch(() => {})

  async function takeEvent({ type, detail }: Event): Promise<void> {
    const { notification, pressAction } = detail
    const isTouch = type === EventType.PRESS || type === EventType.ACTION_PRESS
    if (!isTouch || !notification || !pressAction) return
    await started
    const isFirst = notification.id === first?.notification.id && pressAction.id === first?.pressAction.id
    if (isFirst) first = null
    else takeTouch({ notification, pressAction })
  }

  notifee.onBackgroundEvent(takeEvent)
  notifee.onForegroundEvent((event) => void takeEvent(event))
  // Without a task that never ends, timers stand still while a call runs in the background.
  notifee.registerForegroundService(() => new Promise(() => {}))
}
