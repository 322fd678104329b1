import type { StoreApi } from 'zustand'
import type { CallStore } from '@/calls/callState'
import { onSound } from '@/calls/engine/nativeSound'
import { afterBoot } from '@/core/bootGate'
import { getPrefs } from '@/core/prefs'
import { TavikAudio } from '@/platform/calls/tavikAudio'
import type { TavikAudioEvents } from '@/platform/calls/tavikAudioTypes'
import { withAudio } from '@/platform/calls/withAudio'
import { foreground } from '@/platform/device/foreground'
import { vibrator } from '@/platform/device/vibrator'
import { askNotifications } from '@/platform/otherApps/callPermissions'
import { awaitRing, giveUpExpected, isExpected, takeExpectedRing } from './expectedRing'
import { answerWhenReady } from './noticeAnswer'
import {
  noticeFor,
  noticeKey,
  RING_PATTERN,
  ringAnswered,
  type RingMode,
  ringModeOf,
  WAITING_PATTERN,
  wantsFullScreen,
} from './ringRules'

export { noteRealtimeConnected } from './expectedRing'

let store: Pick<StoreApi<CallStore>, 'getState' | 'setState' | 'subscribe'> | null = null
let account: number | null = null
let openCall: (() => void) | null = null
let askedForNotices = false

/** What the phone was last made to do. */
let mode: RingMode = 'none'
let ringing: number | null = null
/** undefined when a push may have shown a notice that the app knows nothing of. */
let shownKey: string | null | undefined = null
/** The conversation whose ring has had the whole screen. */
let fullScreenFor: number | null = null
let ringtone: ReturnType<typeof setTimeout> | 'playing' | null = null

/** The conversation that is being answered from its notice: it makes no more sound. */
let answerTarget: number | null = null
let answering = false

function startRing(conversationId: number): void {
  const { callSounds, ringVibrate } = getPrefs()
  if (callSounds && TavikAudio?.startRinging) {
    // A ring that ends in the same breath makes no sound.
    ringtone = setTimeout(() => {
      ringtone = 'playing'
      withAudio((audio) => audio.startRinging?.(conversationId, account))
    })
  } else if (ringVibrate) vibrator.repeat(RING_PATTERN)
}

function stopBuzz(): void {
  if (mode === 'none') return
  vibrator.cancel()
  if (ringtone === 'playing') withAudio((audio) => audio.stopRinging?.())
  else if (ringtone !== null) clearTimeout(ringtone)
  ringtone = null
  if (mode !== 'ring') return
  const ended = ringing
  // Whether it was answered is known once this change is through.
  queueMicrotask(() => {
    const answered = ringAnswered(ended, store?.getState().call ?? null)
    withAudio((audio) => audio.releaseLockScreen?.(answered))
  })
}

function follow(nextMode: RingMode, conversationId: number | null): void {
  if (nextMode === mode && conversationId === ringing) return
  stopBuzz()
  mode = nextMode
  ringing = conversationId
  shownKey = undefined
  fullScreenFor = null
  withAudio((audio) => audio.noteRing?.(conversationId ?? 0, conversationId === null ? null : account))
  if (conversationId === null || conversationId === answerTarget) return
  if (mode === 'ring') startRing(conversationId)
  else if (getPrefs().ringVibrate) vibrator.repeat(WAITING_PATTERN)
}

function showNotice({ incoming }: CallStore): void {
  const isAnswered = answerTarget !== null && answerTarget === ringing
  const key = isAnswered ? null : noticeKey(mode, ringing, foreground.isActive())
  if (key === shownKey) return
  shownKey = key
  if (!key || !incoming) {
    withAudio((audio) => audio.cancelIncomingCall?.())
    return
  }
  const fullScreen = wantsFullScreen(mode, ringing, fullScreenFor)
  if (fullScreen) fullScreenFor = ringing
  const notice = noticeFor(incoming, mode === 'ring', fullScreen)
  withAudio((audio) => audio.showIncomingCall?.({ ...notice, ...(account && { account }) }))
}

async function answerFromNotice(conversationId: number): Promise<void> {
  if (answering || !store) return
  answering = true
  const isOn = await answerWhenReady(store.getState, conversationId).catch(() => false)
  answering = false
  if (isOn) openCall?.()
}

function sync(): void {
  if (!store) return
  const state = store.getState()
  const conversationId = state.incoming?.conversationId ?? null
  const nextMode = ringModeOf(state.incoming, state.phase)
  if (conversationId !== null && isExpected(conversationId) && takeExpectedRing()?.answer)
    answerTarget = conversationId
  follow(nextMode, conversationId)
  showNotice(state)
  const target = answerTarget
  if (target !== conversationId) answerTarget = null
  else if (target !== null && !answering)
    void answerFromNotice(target).then(() => {
      if (answerTarget === target) answerTarget = null
    })
}

function takeAction({ action, conversationId, account: of }: TavikAudioEvents['onIncomingAction']): void {
  if (!store || (of && account && of !== account)) return
  const { incoming, declineIncoming } = store.getState()
  const rings = incoming?.conversationId === conversationId
  if (action === 'ended') {
    giveUpExpected(conversationId)
    if (rings) store.setState({ incoming: null })
  } else if (rings && action === 'decline') declineIncoming()
  else if (rings && action === 'answer') void answerFromNotice(conversationId)
}

/** Makes the phone ring, buzz and show its notice as the call store says. */
export function attachIncomingNotifier(calls: NonNullable<typeof store>): void {
  store = calls
  onSound('onIncomingAction', takeAction)
  calls.subscribe(sync)
  foreground.listen(sync)
  sync()
}

/** The account whose calls ring. */
export function setRingAccount(userId: number | null | undefined): void {
  account = typeof userId === 'number' && userId > 0 ? userId : null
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
export function expectRing(conversationId: number, answer: boolean, onOver: () => void): void {
  takeExpectedRing()
  if (store?.getState().incoming?.conversationId !== conversationId) awaitRing(conversationId, answer, onOver)
  else if (answer) void answerFromNotice(conversationId)
}
