import type {
  AbroadThread,
  CallInvite,
  CallType,
  ChannelType,
  Feedback,
  GroupInvite,
  MessageMeta,
  MessageType,
  MusicState,
  MusicTrack,
  Mute,
  Path,
  ServerRole,
  ServerSection,
  Time,
  User,
  UserReaction,
  Worn,
} from '@/core/protocol'
import type { GameState, Walker } from '../pages/pageProtocol'

/** Somebody with an account. `user` is the record as its owner sees it. */
export interface Account {
  user: User
  kind: 'person' | 'bot' | 'system'
  isAdmin: boolean
  state: 'active' | 'disabled' | 'deleting' | 'deleted' | 'banned'
  deleteAt: Time | null
  passwordHash: string
  /** Rises with every new password; part of the token. */
  passwordVersion: number
  temporaryPasswordUntil: Time | null
  usernameChangedAt: number | null
  joinedAt: Time
  lastSeen: Time | null
  twoFactor: TwoFactorKey | null
  /** A secret that was shown but not confirmed yet. */
  twoFactorSetup: { secret: string; until: number } | null
  blocked: Set<number>
  nicknames: Map<number, string>
  /** Notes that devices hold after a sign-in: they count as known. */
  deviceNotes: Set<string>
  abroad: AbroadThread | null
  contacts: SavedContact[]
  /** Phone-book sync, by device. */
  contactSync: Map<string, { on: boolean; digest: string | null }>
  /** Online without a device: people of the demo world whom nobody plays. */
  isStaged: boolean
  feedback: Feedback[]
}

export interface TwoFactorKey {
  secret: string
  recoveryCodes: string[]
}

export interface SavedContact {
  id: number
  phone: string
  firstName: string
  lastName: string
  source: 'phone' | 'manual'
  /** Devices whose phone book holds the number. */
  devices: string[]
}

export interface FriendLink {
  id: number
  from: number
  to: number
  accepted: boolean
}

export interface StoredMessage {
  id: number
  conversationId?: number
  channelId?: number
  clientId: string | null
  senderId: number
  type: MessageType
  content: string
  fileUrl: Path | null
  fileName: string | null
  fileSize: number | null
  replyTo: number | null
  forwardedFromName: string | null
  albumId: string | null
  isDeleted: boolean
  isEdited: boolean
  isPinned: boolean
  reactions: UserReaction[]
  playedBy: number[]
  meta: MessageMeta | null
  createdAt: Time
}

export interface Chat {
  id: number
  kind: 'private' | 'group' | 'saved' | 'official'
  createdAt: Time
  name: string
  avatar: Path | null
  description: string | null
  ownerId: number | null
  admins: Set<number>
  /** The longest-standing member first. */
  members: Map<number, ChatSeat>
  banned: Set<number>
  invite: GroupInvite | null
  messages: StoredMessage[]
}

/** What a chat is to one of its members. */
export interface ChatSeat {
  readId: number
  clearedId: number | null
  mutedUntil: Mute
  isPinned: boolean
  manualUnread: boolean
}

export interface Community {
  id: number
  name: string
  description: string | null
  icon: Path | null
  banner: Path | null
  ownerId: number
  isPublic: boolean
  isVerified: boolean
  invites: Map<string, { expiresAt: Time | null; usesLeft: number | null }>
  roles: ServerRole[]
  sections: ServerSection[]
  rooms: Room[]
  members: Map<number, CommunitySeat>
  banned: Map<number, string | null>
}

/** A channel with what it keeps. */
export interface Room {
  id: number
  serverId: number
  name: string
  type: ChannelType
  description: string | null
  position: number
  sectionId: number | null
  userLimit: number
  /** Rights that a role gains or loses in this channel. */
  overrides: { roleId: number; allow: number; deny: number }[]
  messages: StoredMessage[]
  /** Who sits in a voice channel, by user id, the first to come first. */
  voices: Map<number, VoiceSeat>
}

/** A call in a private or group chat. */
export interface ChatCall {
  chatId: number
  callerId: number
  callType: CallType
  /** Epoch ms; null while nobody has answered. */
  answeredAt: number | null
  seats: Map<number, CallSeat>
  invites: Map<number, CallInvite['state']>
}

export interface CallSeat {
  socketId: string
  /** Stays the same when the app comes back after a lost connection. */
  seat: string
  muted: boolean
  deafened: boolean
  ping: number | null
  /** The connection is away. */
  isLost: boolean
  /** The device wants the sound of the others from here. */
  hears: boolean
}

export interface VoiceSeat {
  /** The device that joined; null for people of the demo world, who have none. */
  socketId: string | null
  /** Stays the same when the app comes back after a lost connection. */
  seat: string
  isMovable: boolean
  muted: boolean
  deafened: boolean
  ping?: number
  /** The connection is away. */
  isLost?: boolean
}

/** What a server is to one of its members. */
export interface CommunitySeat {
  nickname: string | null
  roles: number[]
  timeoutUntil: Time | null
  voiceMuted: boolean
  voiceDeafened: boolean
  mutedUntil: Mute
  mutedRooms: Map<number, Mute>
  /** Read marks, by channel. */
  readIds: Map<number, number>
}

/** What the music bot plays in a server. */
export interface MusicPlayer {
  playing: MusicTrack | null
  queue: MusicTrack[]
  state: MusicState
  /** The message with the buttons of the playing song. */
  cardId: number
}

export interface World {
  accounts: Map<number, Account>
  friendLinks: FriendLink[]
  /** Who invited a number that has no account yet. */
  invitedBy: Map<string, number>
  chats: Map<number, Chat>
  communities: Map<number, Community>
  rooms: Map<number, Room>
  /** By server. */
  players: Map<number, MusicPlayer>
  /** By chat. */
  calls: Map<number, ChatCall>
  /** Sent messages by sender and client id: the same one never counts twice. */
  sent: Map<string, StoredMessage>
  /** Game rooms by code. */
  games: Map<string, GameState>
  /** Who walks about where, by world and socket. */
  camps: Map<number, Map<string, Walker>>
  shop: {
    owned: Map<number, Set<number>>
    worn: Map<number, Worn>
    /** Not paid yet. */
    orders: Map<string, { userId: number; itemId: number }>
  }
  /** Ids rise over chats and channels together. */
  lastId: { message: number; other: number }
}

export function emptyWorld(): World {
  return {
    accounts: new Map(),
    friendLinks: [],
    invitedBy: new Map(),
    chats: new Map(),
    communities: new Map(),
    rooms: new Map(),
    players: new Map(),
    calls: new Map(),
    sent: new Map(),
    games: new Map(),
    camps: new Map(),
    shop: { owned: new Map(), worn: new Map(), orders: new Map() },
    lastId: { message: 0, other: 0 },
  }
}

export function nextId(world: World): number {
  world.lastId.other += 1
  return world.lastId.other
}
