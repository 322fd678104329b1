import type { CallParticipant, CallScope, CallType, Conversation } from '@/core/protocol'
import type { CallPhase } from './callRules'
import type { EngineStats } from './engine/engineTypes'
import type { OngoingCalls } from './ongoingRules'
import type { AudioRoute, RouteDevice } from './routeRules'

export interface Call {
  scope: CallScope
  /** Of the conversation or the voice channel. */
  id: number
  isGroup: boolean
  title: string
  callType: CallType
  /** Epoch ms; null while a placed call has nobody else in it. */
  startedAt: number | null
  serverId?: number
}

export interface IncomingCall {
  conversationId: number
  callerId: number
  callerName: string
  callerAvatar: string | null
  isGroup: boolean
  groupName: string | null
  callType: CallType
}

export type CallConversation = Pick<Conversation, 'id' | 'type' | 'name'>

export interface CallChannel {
  id: number
  name: string
  serverId: number
}

/** Width over height of the own picture until it is known. */
export const DEFAULT_CAM_ASPECT = 0.75

export const emptyCallState = {
  phase: 'idle' as CallPhase,
  call: null as Call | null,
  incoming: null as IncomingCall | null,
  participants: [] as CallParticipant[],
  /** By conversation. */
  ongoing: {} as OngoingCalls,
  // The user's own switches outlive the call.
  muted: false,
  deafened: false,
  mutedBeforeDeafen: false,
  speaker: true,
  audioRoute: null as AudioRoute | null,
  headsetThere: false,
  /** The phone needs its sound for something else, as for another call. */
  interrupted: false,
  /** From 0 to 1, by user id. */
  levels: {} as Record<string, number>,
  selfLevel: 0,
  selfSpeaking: false,
  /** A translated text, shown once and then cleared. */
  notice: null as string | null,
  transport: null as 'relay' | 'webrtc' | null,
  camOn: false,
  camBusy: false,
  camFacing: 'front' as 'front' | 'back',
  shareOn: false,
  shareBusy: false,
  camAspect: DEFAULT_CAM_ASPECT,
}

export type CallState = typeof emptyCallState

/** Each that enters a call is true once it is entered, or was the current one already. */
export interface CallActions {
  startCall(conversation: CallConversation, callType?: CallType): Promise<boolean>
  acceptIncoming(): Promise<boolean>
  canAnswer(): boolean
  declineIncoming(): void
  joinOngoing(conversation: CallConversation): Promise<boolean>
  joinChannel(channel: CallChannel, notice?: string): Promise<boolean>
  hangUp(): void
  toggleMute(): void
  toggleDeafen(): void
  toggleSpeaker(): Promise<void>
  /** null when there is nothing to choose. */
  callRoutes(): Promise<{ routes: RouteDevice[]; current: string } | null>
  setAudioRoute(kind: AudioRoute): Promise<void>
  queryParticipants(conversationId: number): void
  engineStats(): EngineStats | null
  clearNotice(): void
  toggleCamera(): Promise<void>
  toggleShare(): Promise<void>
  flipCamera(): Promise<void>
}

export type CallStore = CallState & CallActions
