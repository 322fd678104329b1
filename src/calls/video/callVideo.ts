import type { Call } from '@/calls/callState'
import { currentUserId, useCall } from '@/calls/callStore'
import { bytesOf } from '@/calls/engine/relayFormat'
import { setLkVideoWanted, syncLkWatched } from '@/calls/liveEngines'
import type { CallScope } from '@/core/protocol'
import { emit, registerSocketHandlers } from '@/core/service/socket'
import { foreground } from '@/platform/device/foreground'
import { monotonicNow } from '@/platform/device/monotonic'
import { toBase64 } from '@/platform/voice/base64'
import { jpegSize } from './jpegSize'
import {
  dropPictures,
  dropSenders,
  isStreamWatched,
  LK_MARK,
  markStreamWatched,
  setPicture,
  streamWatchKey,
  useVideoFrames,
  watchedFor,
} from './videoFrames'
import { onVideoShown, setAppOnScreen, videoShownNow } from './videoShown'

const JPEG = 'data:image/jpeg;base64,'
const LEAST_BYTES = 4
/** Frames that were on their way when their sender turned the camera off. */
const OFF_MS = 1200
/** Who shares again so soon stays watched. */
const UNWATCH_MS = 4000
const MOST_WATCHED = 64

/** Epoch ms of the last time each sender turned the camera off. */
const offAt = new Map<number, number>()
let unwatchTimer: ReturnType<typeof setTimeout> | null = null

const keyOf = (call: Call | null) => call && streamWatchKey(call.scope, call.id)
const watchedNow = () => watchedFor(keyOf(useCall.getState().call))
const tellWatched = () => emit('video:watch', { scr: watchedNow().slice(0, MOST_WATCHED) })
const tellCaps = () => emit('video:caps', videoShownNow() ? { ack: 1 } : { ack: 1, off: 1 })

function isCurrent(scope: CallScope, id: unknown): boolean {
  const { call } = useCall.getState()
  return call?.scope === scope && call.id === Number(id)
}

/** Watches somebody's shared screen, or no longer. */
export function watchStream(userId: number, on = true): void {
  const key = keyOf(useCall.getState().call)
  if (key === null || !markStreamWatched(key, userId, on)) return
  if (!on && useVideoFrames.getState().sizes[userId]?.screen) dropSenders([userId])
  syncLkWatched()
  tellWatched()
}

/** Who shares a screen now, by whichever way. */
export function sharersNow(): number[] {
  const { lkSharers, sizes } = useVideoFrames.getState()
  const listed = useCall.getState().participants.filter(({ sh }) => sh)
  const seen = Object.entries(sizes).filter(([, { screen }]) => screen)
  const all = [...lkSharers, ...listed.map(({ userId }) => userId), ...seen.map(([id]) => Number(id))]
  return [...new Set(all)].filter((id) => id !== currentUserId())
}

function unwatchGone(): void {
  const isGone = (userId: number) => !sharersNow().includes(userId)
  if (unwatchTimer || !watchedNow().some(isGone)) return
  unwatchTimer = setTimeout(() => {
    unwatchTimer = null
    for (const userId of watchedNow().filter(isGone)) watchStream(userId, false)
  }, UNWATCH_MS)
}

interface Sent {
  senderId: number
  frame?: unknown
  screen?: unknown
}

function takeFrame(scope: CallScope, id: unknown, { senderId, frame, screen }: Sent, ack?: () => void): void {
  if (!videoShownNow()) return
  // The service sends the next one only once this one has come.
  ack?.()
  const isScreen = Boolean(screen) && screen !== '0'
  if (!isCurrent(scope, id) || senderId === currentUserId()) return
  if (isScreen && !isStreamWatched(senderId)) return
  const bytes = bytesOf(frame)
  if (monotonicNow() - (offAt.get(senderId) ?? -Infinity) < OFF_MS || !bytes || bytes.length < LEAST_BYTES)
    return
  const size = jpegSize(bytes) ?? useVideoFrames.getState().sizes[senderId]
  setPicture(senderId, JPEG + toBase64(bytes), size ? { w: size.w, h: size.h, screen: isScreen } : null)
}

function takeOff(scope: CallScope, id: unknown, senderId: number): void {
  if (!isCurrent(scope, id)) return
  offAt.set(senderId, monotonicNow())
  dropSenders([senderId])
}

function followCall(call: Call | null): void {
  const watchKey = keyOf(call)
  useVideoFrames.setState({ watchKey, watched: watchedFor(watchKey) })
  tellWatched()
  offAt.clear()
  dropPictures()
}

setLkVideoWanted(videoShownNow())
setAppOnScreen(foreground.isActive())
foreground.listen(setAppOnScreen)

onVideoShown((shown) => {
  setLkVideoWanted(shown)
  if (shown) {
    emit('video:caps', {})
  } else {
    const { frames } = useVideoFrames.getState()
    const relayed = Object.entries(frames).filter(([, picture]) => !picture.startsWith(LK_MARK))
    dropSenders(relayed.map(([id]) => Number(id)))
  }
  tellCaps()
})

registerSocketHandlers({
  connect() {
    tellCaps()
    tellWatched()
  },
  'call:video-frame': (sent, ack) => takeFrame('conv', sent.conversationId, sent, ack),
  'channel:call:video-frame': (sent, ack) => takeFrame('channel', sent.channelId, sent, ack),
  'call:video-off': ({ conversationId, senderId }) => takeOff('conv', conversationId, senderId),
  'channel:call:video-off': ({ channelId, senderId }) => takeOff('channel', channelId, senderId),
})

useCall.subscribe(({ call, participants }, before) => {
  if (keyOf(call) !== keyOf(before.call)) {
    followCall(call)
  } else if (participants !== before.participants) {
    const { frames, sizes } = useVideoFrames.getState()
    const here = new Set(participants.map(({ userId }) => userId))
    const known = Object.keys({ ...frames, ...sizes }).map(Number)
    dropSenders(known.filter((id) => !here.has(id)))
  }
  if (participants !== before.participants) unwatchGone()
})
useVideoFrames.subscribe(({ lkSharers, sizes }, before) => {
  if (lkSharers !== before.lkSharers || sizes !== before.sizes) unwatchGone()
})
