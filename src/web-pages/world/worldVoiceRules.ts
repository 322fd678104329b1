import type { Call } from '@/calls/callState'
import { isUploaded } from '@/core/isUploaded'
import type { CallParticipant } from '@/core/protocol'
import { clip } from '@/core/textCut'
import type { VoiceRequest } from '../pageMessageRules'
import { callPage } from '../scriptText'

interface VoicePerson {
  id: number
  speaking: boolean
  muted: boolean
  deafened: boolean
  name?: string
  avatar?: string
}

/** What the world's page knows of the app's voice. */
export interface WorldVoiceState {
  call: { serverId: number; channelId: number; name: string } | null
  muted: boolean
  deafened: boolean
  people: VoicePerson[]
}

/** What a request of the page asks of the app; "tell": only the state as it is. */
export type VoiceAction =
  | { do: 'tell' | 'nothing' | 'leave' | 'mute' | 'deafen' }
  | { do: 'join'; channelId: number; name: string }
  /** The user is in a call of another kind. */
  | { do: 'ask'; channelId: number; name: string; callTitle: string }

/** The part of the call store that these rules read. */
export interface VoiceFacts {
  call: Call | null
  participants: CallParticipant[]
  levels: Record<string, number>
  selfSpeaking: boolean
  muted: boolean
  deafened: boolean
}

const MOST_PEOPLE = 64
const LONGEST_NAME = 64
const LONGEST_TITLE = 100

const isRoomCall = (call: Call | null, worldId: number): boolean =>
  worldId < 0 && call?.scope === 'conv' && call.id === -worldId

const isChannelCall = (call: Call | null): boolean => call?.scope === 'channel' && (call.serverId ?? 0) > 0

/** `speakingLevel`: what is louder counts as speaking. */
export function worldVoiceState(
  state: VoiceFacts,
  selfId: number | undefined,
  speakingLevel: number,
  worldId = 0,
): WorldVoiceState {
  const { call } = state
  const muted = Boolean(state.muted)
  const deafened = Boolean(state.deafened)
  const inRoom = isRoomCall(call, worldId)
  if (!call || (!inRoom && !isChannelCall(call))) return { call: null, muted, deafened, people: [] }

  const self = (id: number): VoicePerson => ({ id, speaking: state.selfSpeaking && !muted, muted, deafened })
  const person = (who: CallParticipant): VoicePerson => ({
    id: who.userId,
    speaking: !deafened && (state.levels[who.userId] ?? 0) > speakingLevel,
    muted: Boolean(who.muted),
    deafened: Boolean(who.deafened),
    ...(inRoom && who.name && { name: clip(who.name, LONGEST_NAME) }),
    ...(inRoom && isUploaded(who.avatar) && { avatar: who.avatar }),
  })

  const people = state.participants
    .slice(0, MOST_PEOPLE)
    .map((who) => (who.userId === selfId ? self(who.userId) : person(who)))
  if (selfId && !people.some((one) => one.id === selfId)) people.push(self(selfId))

  const name = clip(call.title || '', LONGEST_TITLE)
  const place = inRoom
    ? { serverId: worldId, channelId: 0, name }
    : { serverId: Number(call.serverId), channelId: call.id, name }
  return { call: place, muted, deafened, people }
}

export const voiceKey = (state: WorldVoiceState): string => JSON.stringify(state)

export const voiceJs = (state: WorldVoiceState): string => callPage('onVoice', state)

/** `voiceChannels`: names by id of the server's voice channels, when they are known. */
export function worldVoiceAct(
  request: VoiceRequest,
  state: Pick<VoiceFacts, 'call' | 'muted' | 'deafened'>,
  worldId: number,
  voiceChannels?: ReadonlyMap<number, string>,
): VoiceAction {
  const { op, channelId, on } = request
  const { call } = state
  const isHere = worldId < 0 ? isRoomCall(call, worldId) : isChannelCall(call) && call?.serverId === worldId
  switch (op) {
    case 'join': {
      if (worldId < 0) return { do: 'tell' }
      if (!channelId || (voiceChannels && !voiceChannels.has(channelId))) return { do: 'nothing' }
      if (isHere && call?.id === channelId) return { do: 'tell' }
      const name = voiceChannels?.get(channelId) ?? request.name
      if (call && call.scope !== 'channel') return { do: 'ask', channelId, name, callTitle: call.title }
      return { do: 'join', channelId, name }
    }
    case 'leave':
      return { do: isHere ? 'leave' : 'tell' }
    case 'mute':
      return { do: isHere && state.muted !== on ? 'mute' : 'tell' }
    case 'deafen':
      return { do: isHere && state.deafened !== on ? 'deafen' : 'tell' }
    case 'hello':
      return { do: 'tell' }
  }
}
