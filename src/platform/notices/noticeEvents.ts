import notifee, { type Event, EventType, type InitialNotification } from 'react-native-notify-kit'
import { tellSound } from '@/platform/sound/soundEvents'
import { ALERTS_APART_MS } from './alertTimes'
import type { NoticeTouch } from './noticeTypes'

type Touch = Pick<InitialNotification, 'notification' | 'pressAction'>

const START_MS = 10_000
const ACTIONS: readonly string[] = ['answer', 'decline', 'open', 'chat'] satisfies NoticeTouch['action'][]

/**
 * Called as the program loads: a notice may have started it. Without a screen it runs only until `take` has
 * settled.
 */
export function listenToNotices(take: (touch: NoticeTouch) => Promise<void>): void {
  /** The touch that started the program, while it may still come as an event, too. */
  let first: Touch | null = null

  async function takeTouch({ notification, pressAction: { id } }: Touch): Promise<void> {
    const conversationId = Number(notification.data?.conversationId) || 0
    const account = Number(notification.data?.account) || 0
    if (id === 'hang-up') tellSound('onHangupRequested', {})
    else if (ACTIONS.includes(id))
      await take({ action: id as NoticeTouch['action'], conversationId, account })
  }

  async function takeFirst(): Promise<void> {
    const touch: Partial<Touch> | null = await notifee.getInitialNotification()
    const { notification, pressAction } = touch ?? {}
    // Without an action it was touched in an earlier run, whose screen the phone has brought back.
    if (!notification || !pressAction) return
    first = { notification, pressAction }
    setTimeout(() => (first = null), START_MS)
    void takeTouch(first)
  }
  const started = takeFirst().catch(() => {})

  async function takeEvent({ type, detail }: Event): Promise<void> {
    // Behind others timers run only for such a task, and a ring may have to wait for its sound.
    if (type === EventType.DELIVERED)
      return new Promise((resolve) => setTimeout(resolve, 2 * ALERTS_APART_MS))
    const { notification, pressAction } = detail
    const isTouch = type === EventType.PRESS || type === EventType.ACTION_PRESS
    if (!isTouch || !notification || !pressAction) return
    await started
    const isFirst = notification.id === first?.notification.id && pressAction.id === first?.pressAction.id
    if (isFirst) first = null
    else await takeTouch({ notification, pressAction })
  }

  notifee.onBackgroundEvent(takeEvent)
  notifee.onForegroundEvent((event) => void takeEvent(event))
}
