import type { StoreApi } from 'zustand'
import type { CallStore, IncomingCall } from '@/calls/callState'
import { afterBoot } from '@/core/bootGate'
import { getPrefs } from '@/core/prefs'
import { attention } from '@/platform/device/foreground'
import { vibrator } from '@/platform/device/vibrator'
import { cancelIncomingCall, showIncomingCall } from '@/platform/notices/callNotices'
import type { NoticeTouch } from '@/platform/notices/noticeTypes'
import { askNotifications } from '@/platform/otherApps/askPermissions'
import { callSound } from '@/platform/sound/callSound'
import { startRingtone, stopRingtone } from '@/platform/sound/ringtone'
import { awaitRing, giveUpExpected, isExpected, takeExpectedRing } from './expectedRing'
import { answerWhenReady } from './noticeAnswer'
import { noticeFor, type RingMode, ringModeOf, WAITING_PATTERN } from './ringRules'

export { noteRealtimeConnected } from './expectedRing'

/** The call that rings now, and what the phone was last made to do for it. */
interface Ring {
  conversationId: number
  mode: RingMode | null
  /** The app's own screen, or a notice; none once the user has answered on the notice. */
  place: 'screen' | 'notice' | null
  ringtone?: ReturnType<typeof setTimeout>
  hadFullScreen: boolean
  isAnswered: boolean
}

let store: Pick<StoreApi<CallStore>, 'getState' | 'setState' | 'subscribe'> | null = null
let account = 0
let openCall: (() => void) | null = null
let askedForNotices = false
let ring: Ring | null = null

function silence({ ringtone }: Ring): void {
  vibrator.cancel()
  if (!ringtone) return
  clearTimeout(ringtone)
  stopRingtone()
}

function tell(told: Ring, mode: RingMode, incoming: IncomingCall): void {
  const { place } = told
  const prefs = getPrefs()
  if (place === 'notice') {
    // Once per ring the notice may take the whole screen.
    const fullScreen = mode === 'ring' && !told.hadFullScreen
    told.hadFullScreen ||= fullScreen
    void showIncomingCall({ ...noticeFor(incoming, mode, prefs), fullScreen, account })
  } else {
    // A push may have shown one.
    void cancelIncomingCall(incoming.conversationId)
  }
  if (!place) return
  const { callSounds: sound, ringVibrate: vibrate } = prefs
  if (mode === 'waiting') {
    if (vibrate) vibrator.repeat(WAITING_PATTERN)
  } else if (place === 'screen') {
    // A ring that ends in the same breath makes no sound.
    told.ringtone = setTimeout(() => startRingtone({ sound, vibrate }))
  }
}

/** Answers it as soon as the app is there; until then it makes no more sound. */
async function answer(answered: Ring): Promise<void> {
  if (answered.isAnswered || !store) return
  answered.isAnswered = true
  const isOn = await answerWhenReady(store.getState, answered.conversationId).catch(() => false)
  if (isOn) openCall?.()
  answered.isAnswered = false
  sync()
}

/** Answers on the app's own screen. While the system asks for the microphone the phone must not go on ringing. */
export async function answerOnScreen(): Promise<boolean> {
  if (!store) return false
  const answered = ring
  if (answered) answered.isAnswered = true
  sync()
  const isOn = await store.getState().acceptIncoming()
  if (answered) answered.isAnswered = false
  sync()
  return isOn
}

function begin(conversationId: number): Ring {
  const begun: Ring = { conversationId, mode: null, place: null, hadFullScreen: false, isAnswered: false }
  callSound.setRinging(true)
  if (isExpected(conversationId) && takeExpectedRing()?.answer) void answer(begun)
  return begun
}

function end(ended: Ring): void {
  silence(ended)
  void cancelIncomingCall(ended.conversationId)
  callSound.setRinging(false)
  ring = null
}

function sync(): void {
  if (!store) return
  const { incoming, phase } = store.getState()
  if (ring && ring.conversationId !== incoming?.conversationId) end(ring)
  if (!incoming) return
  ring ??= begin(incoming.conversationId)
  const mode = ringModeOf(phase)
  const seen = attention.isActive() ? 'screen' : 'notice'
  const place = ring.isAnswered ? null : seen
  if (mode === ring.mode && place === ring.place) return
  silence(ring)
  Object.assign(ring, { mode, place, ringtone: undefined })
  tell(ring, mode, incoming)
}

function answerNow(answered: Ring): void {
  void answer(answered)
  sync()
}

/** Makes the phone ring, buzz and show its notice as the call store says. */
export function attachIncomingNotifier(calls: NonNullable<typeof store>): void {
  store = calls
  calls.subscribe(sync)
  attention.listen(sync)
  sync()
}

const ringOf = (conversationId: number) => (ring?.conversationId === conversationId ? ring : null)

/** Takes a button of a call's notice; false when that call does not ring in the running app. */
export function takeRingTouch({ action, conversationId, account: of }: NoticeTouch): boolean {
  const touched = of && account && of !== account ? null : ringOf(conversationId)
  if (!touched) return false
  if (action === 'answer') answerNow(touched)
  else if (action === 'decline') store?.getState().declineIncoming()
  return true
}

/** The call rings no more, as a push tells. */
export function endRing(conversationId: number): void {
  giveUpExpected(conversationId)
  if (ringOf(conversationId)) store?.setState({ incoming: null })
}

/** The account whose calls ring. */
export function setRingAccount(userId: number | null | undefined): void {
  account = userId ?? 0
}

/** The way to the call screen, for a call that was answered from its notice. */
export function setCallNavigator(open: () => void): void {
  openCall = open
}

/** Once per run, and not before the user sees the app. */
export function askNotificationsOnce(): void {
  if (askedForNotices) return
  askedForNotices = true
  afterBoot(() => void askNotifications())
}

/** Waits for the ring of a call that a notice announced; `onOver` when none comes. */
export function expectRing(conversationId: number, isAnswered: boolean, onOver: () => void): void {
  takeExpectedRing()
  const there = ringOf(conversationId)
  if (!there) awaitRing(conversationId, isAnswered, onOver)
  else if (isAnswered) answerNow(there)
}
