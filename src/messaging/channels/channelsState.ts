import type { Channel, FoundServer, Server, ServerDetail, VoicePerson } from '@/core/protocol'
import type { Message, OutgoingMessage } from '@/messaging/messages/records'
import type { Typing } from '@/messaging/typists'

export interface ChannelsState {
  servers: Server[]
  /** The list was asked for; true after a failure too. */
  serversLoaded: boolean
  /** The latest answer was none. */
  serversFailed: boolean
  loadingServers: boolean
  /** Opened servers. */
  details: Record<number, ServerDetail>
  /** The same as they were before the last reconnect: shown until they have come again. */
  pastDetails: Record<number, ServerDetail>
  /** By channel: confirmed messages in rising `id`, then the unconfirmed ones. */
  messages: Record<number, Message[]>
  /** By channel: the latest page is there. */
  historyLoaded: Record<number, boolean>
  hasOlder: Record<number, boolean>
  loadingOlder: Record<number, boolean>
  typing: Typing
  /** By voice channel: who sits in it. */
  voice: Record<number, VoicePerson[]>
  /** The channel on screen, text or voice. */
  activeChannelId: number | null
  /** By server lost in this session: "kicked", "banned", "left" or the service's own word. */
  removed: Record<number, string>
}

export type JoinedServer = Server & { alreadyMember?: boolean }
export type NewChannel = Pick<Channel, 'name' | 'sectionId'> & { type: 'text' | 'voice' | 'announce' }
export type ChannelSendInput = Omit<OutgoingMessage, 'albumId' | 'forwardedFromName'>

/** Failures pass to the caller, except where it says otherwise. */
export interface ServerActions {
  /** Never fails. */
  loadServers: () => Promise<void>
  /** Never fails: null when the server could not be loaded. `quiet` shows no toast about it. */
  loadServer: (serverId: number, options?: { quiet?: boolean }) => Promise<ServerDetail | null>
  /** Keeps the server up to date over reconnects until the answer is called. */
  watchServer: (serverId: number) => () => void
  createServer: (name: string, description?: string) => Promise<Server>
  joinServer: (code: string) => Promise<JoinedServer>
  joinPublic: (serverId: number) => Promise<JoinedServer>
  leaveServer: (serverId: number) => Promise<void>
  deleteServer: (serverId: number) => Promise<void>
  createChannel: (serverId: number, channel: NewChannel) => Promise<Channel>
  discover: (query: string) => Promise<FoundServer[]>
  /** 0 minutes unmute, null mutes for ever. */
  muteServer: (serverId: number, minutes: number | null) => Promise<void>
  unmuteChannel: (serverId: number, channelId: number) => Promise<void>
  markServerRead: (serverId: number) => Promise<void>
}

export interface ChannelActions {
  openChannel: (channelId: number, kind?: 'text' | 'voice') => void
  closeChannel: (channelId: number) => void
  /** Its failure passes to the caller. */
  loadOlder: (channelId: number) => Promise<void>
  readChannel: (channelId: number) => void
  send: (channelId: number, input: ChannelSendInput) => void
  retry: (channelId: number, tempId: string) => void
  discard: (channelId: number, tempId: string) => void
  toggleReaction: (channelId: number, messageId: number, emoji: string) => Promise<void>
  setTyping: (channelId: number, isTyping: boolean) => void
  /** The service has done it already. */
  markPinned: (channelId: number, messageId: number, pinned: boolean) => void
}

export type ChannelsStore = ChannelsState & ServerActions & ChannelActions

/** An opened server as last known; its counts may be old. */
export const knownServer = (
  { details, pastDetails }: Pick<ChannelsState, 'details' | 'pastDetails'>,
  serverId: number,
): ServerDetail | undefined => details[serverId] ?? pastDetails[serverId]

export const noChannels: ChannelsState = {
  servers: [],
  serversLoaded: false,
  serversFailed: false,
  loadingServers: false,
  details: {},
  pastDetails: {},
  messages: {},
  historyLoaded: {},
  hasOlder: {},
  loadingOlder: {},
  typing: {},
  voice: {},
  activeChannelId: null,
  removed: {},
}
