import { Dimensions } from 'react-native'
import { create } from 'zustand'
import { askNotificationsOnce, attachIncomingNotifier, setRingAccount } from '@/calls/ringing/ringing'
import { createCamera } from '@/calls/video/callCamera'
import { createShare } from '@/calls/video/callShare'
import type { User } from '@/core/protocol'
import { registerSocketHandlers } from '@/core/service/socket'
import { foreground } from '@/platform/device/foreground'
import { onSound } from '@/platform/sound/soundEvents'
import { createCallCore } from './callCore'
import { createEntry } from './callEntry'
import { createMedia } from './callMedia'
import { createSignalling } from './callSignalling'
import { type CallState, type CallStore, emptyCallState } from './callState'
import { declinedCalls } from './declinedCalls'
import { readyLiveKit } from './livekit/lkFlag'
import { createOngoingSweep } from './ongoingSweep'
import { signal } from './signal'
import { createSoundActions } from './soundActions'

const core = createCallCore(
  () => useCall.getState(),
  (patch) => useCall.setState(patch),
)
const camera = createCamera(core)
const share = createShare(core)
const media = createMedia(core, () => {
  share.engineMoved()
  camera.engineMoved()
})
const entry = createEntry(core, { ...media, ...camera })
const signalling = createSignalling(core, entry.joinChannel)

/** The one current call, the one that rings, and the calls that go on in conversations. */
export const useCall = create<CallStore>()((set) => ({
  ...emptyCallState,
  ...entry,
  ...createSoundActions(core),
  ...camera.actions,
  ...share.actions,
  hangUp: () => core.leave(),
  queryParticipants: (conversationId) => signal('call:queryParticipants', { conversationId }),
  engineStats: () => core.engine && { ...core.engine.stats },
  clearNotice: () => set({ notice: null }),
}))

const sweepOngoing = createOngoingSweep(
  () => useCall.getState().ongoing,
  (ongoing) => useCall.setState({ ongoing }),
)

registerSocketHandlers(signalling.handlers)
// Also while no sound has begun: the call's notice has a button for it.
onSound('onHangupRequested', () => core.leave())
useCall.subscribe(({ incoming }, before) => {
  if (incoming !== before.incoming) signalling.onIncoming(incoming)
})
attachIncomingNotifier(useCall)

/** The ring's own screen comes in first. */
const RING_SHOWS_MS = 1000
const rings = ({ incoming, phase }: CallState) => incoming !== null || phase === 'outgoing'
useCall.subscribe((now, before) => {
  if (rings(now) && !rings(before)) setTimeout(readyLiveKit, RING_SHOWS_MS)
  else if (now.phase === 'active' && before.phase !== 'active') readyLiveKit()
})

useCall.subscribe(({ ongoing }, before) => {
  if (ongoing !== before.ongoing) sweepOngoing()
})
foreground.listen((active) => {
  if (active) sweepOngoing()
  camera.setPaused(!active)
})
useCall.subscribe(({ call }, before) => {
  if (call?.scope === before.call?.scope && call?.id === before.call?.id) return
  camera.callChanged()
  share.callChanged()
})
Dimensions.addEventListener('change', camera.windowChanged)

/** Whose calls these are. */
export function setCallUser(user: User | null): void {
  core.user = user
  setRingAccount(user?.id)
  if (user) {
    askNotificationsOnce()
    return
  }
  if (useCall.getState().incoming) useCall.setState({ incoming: null })
  useCall.getState().hangUp()
  core.left.clear()
  declinedCalls.clear()
}

export const isInCall = ({ phase }: CallState): boolean => phase !== 'idle'

/** Whether a call goes on here, or rings. */
export const hasCall = (state: CallState): boolean => isInCall(state) || state.incoming !== null

/** The voice channel that the user sits in; null for none. */
export const voiceChannelOf = ({ call }: CallState): number | null =>
  call?.scope === 'channel' ? call.id : null

/** What the user's own line does while the others can't hear them. */
export function awayLine({ participants }: CallState): 'connecting' | 'reconnecting' | null {
  const state = participants.find(({ userId }) => userId === core.user?.id)?.state
  return state === 'connecting' || state === 'reconnecting' ? state : null
}

export const isLineAway = (state: CallState): boolean => awayLine(state) !== null

export const currentSeat = (): string | null => core.seat
export const currentUserId = (): number | null => core.user?.id ?? null
