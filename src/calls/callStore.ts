import { create } from 'zustand'
import type { CallParticipant, CallScope, CallType, Conversation, User } from '@/core/protocol'
import { t } from '@/i18n/text'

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

export interface OngoingCall {
  participants: CallParticipant[]
  callType: string | null
  updatedAt: number
}

export type AudioRoute = 'speaker' | 'earpiece' | 'bluetooth' | 'wired' | 'usb'
export type CallConversation = Pick<Conversation, 'id' | 'type' | 'name'>

const START = {
  phase: 'idle' as 'idle' | 'outgoing' | 'active',
  call: null as Call | null,
  incoming: null as IncomingCall | null,
  participants: [] as CallParticipant[],
  ongoing: {} as Record<number, OngoingCall>,
  muted: false,
  deafened: false,
  mutedBeforeDeafen: false,
  speaker: true,
  audioRoute: null as AudioRoute | null,
  headsetThere: false,
  interrupted: false,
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
  camAspect: 0.75,
}

interface CallActions {
  startCall(conversation: CallConversation, callType?: CallType): Promise<boolean>
  acceptIncoming(): Promise<boolean>
  joinOngoing(conversation: CallConversation): Promise<boolean>
  joinChannel(channel: { id: number; name: string; serverId: number }): Promise<boolean>
  hangUp(): void
  queryParticipants(conversationId: number): void
  clearNotice(): void
}

export const useCall = create<typeof START & CallActions>()((set) => {
  const notYet = async () => {
    set({ notice: t('toast.comingSoon') })
    return false
  }
  return {
    ...START,
    startCall: notYet,
    acceptIncoming: notYet,
    joinOngoing: notYet,
    joinChannel: notYet,
    hangUp: () => {},
    queryParticipants: () => {},
    clearNotice: () => set({ notice: null }),
  }
})

/** Whose calls these are. Without calls nobody needs to know. */
export function setCallUser(_user: User | null): void {}
