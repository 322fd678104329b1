import { useCallPrefs } from '@/calls/callPrefs'
import { useCall, voiceChannelOf } from '@/calls/callStore'
import { useSpeaks } from '@/calls/useSpeaks'
import { type FrameSize, useVideoFrames } from '@/calls/video/videoFrames'
import type { CallParticipant } from '@/core/protocol'
import { useChannels } from '@/messaging/channels/channelsStore'

export interface PersonVideo {
  /** The own camera is on. */
  own: boolean
  canFlip: boolean
  camBusy: boolean
  /** A picture that came. */
  frame: string | undefined
  size: FrameSize | undefined
  any: boolean
  /** Of the own camera. */
  aspect: number
  speaking: boolean
  /** The own microphone is told by the user's switch, not by what the service last heard of it. */
  micOff: boolean
  /** The user has turned this person's volume to 0. */
  mutedForMe: boolean
  /** Shares a screen that the user has not asked for: such pictures come only to those who do. */
  offersScreen: boolean
}

/** A moderator lets nobody hear this person, whatever their own switch says. */
function useIsSilenced(userId: number): boolean {
  const channel = useCall(voiceChannelOf)
  return useChannels(
    ({ voice }) => channel !== null && (voice[channel] ?? []).some((one) => one.userId === userId && one.sm),
  )
}

/** What of a person moves or sounds, one value at a time. */
export function usePersonVideo({ userId, muted, sh }: CallParticipant, isMe: boolean): PersonVideo {
  const own = useCall(({ camOn }) => isMe && camOn)
  const camBusy = useCall((state) => isMe && state.camBusy)
  const aspect = useCall(({ camAspect }) => (isMe ? camAspect : 0))
  const frame = useVideoFrames(({ frames }) => (isMe ? undefined : frames[userId]))
  const size = useVideoFrames(({ sizes }) => (isMe ? undefined : sizes[userId]))
  const mutedForMe = useCallPrefs(({ volumes }) => !isMe && volumes[userId] === 0)
  const isSilenced = useIsSilenced(userId)
  const isMuted = useCall((state) => (isMe ? state.muted : muted))
  const offersScreen = useVideoFrames(
    ({ lkSharers, watched }) => !isMe && !watched.includes(userId) && (sh || lkSharers.includes(userId)),
  )
  const speaks = useSpeaks(userId, isMe)
  return {
    own,
    canFlip: own && !camBusy,
    camBusy,
    frame,
    size,
    any: own || frame !== undefined,
    aspect,
    speaking: speaks && !isSilenced,
    micOff: isMuted || isSilenced,
    mutedForMe,
    offersScreen,
  }
}
