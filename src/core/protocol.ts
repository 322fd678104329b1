// What the app and its service say to each other: records, REST answers and socket events.

/** "2025-01-02 12:00:00": UTC without a zone. Compared as text, so no other form may take its place. */
export type Time = string
/** "2025-01-02T12:00:00Z" */
export type Iso = string
/** "/uploads/…", or a full address */
export type Path = string
export type Mute = null | 'forever' | Time
export type Presence = 'online' | 'busy' | 'offline'
export type Bytes = ArrayBuffer | Uint8Array

// Accounts

/** The signed-in user's own record. */
export interface User {
  id: number
  username: string
  displayName: string
  bio: string | null
  avatar: Path | null
  /** Shows only when it begins with "/uploads/". */
  banner: Path | null
  /** As chosen; 'offline' means invisible. */
  status: Presence
  isVerified?: boolean
  phone: string | null
  email: string | null
  mustChangePassword: boolean
  awaitingApproval: boolean
  needsContact: boolean
  /** Until when an account without a number may go on. */
  contactDeadline: Iso | null
  /** The request to do without an Iranian number. */
  abroadStatus: 'pending' | 'rejected' | null
  findByPhone: 'everyone' | 'contacts' | 'nobody'
  callPrivacy: 'everyone' | 'friends' | 'nobody'
  /** Read only when `callPrivacy` is missing. */
  blockCalls?: boolean
  groupAddPrivacy: 'friends' | 'nobody'
  phoneVisibility: 'nobody' | 'friends' | 'everyone'
  dmPrivacy: 'everyone' | 'friends'
  friendRequestPrivacy: 'everyone' | 'mutual' | 'nobody'
  readReceipts: boolean
  pokes: boolean
  contactJoinNotify: boolean
}

export interface Session {
  token: string
  deviceTrust?: string
  /** Only from linking a number: false when the password must be changed first. */
  phoneLinked?: boolean
  /** `passwordWithoutCurrentS`: seconds in which a new password needs no old one. */
  user: User & { passwordWithoutCurrentS?: number }
}

export interface Challenge {
  challengeId: string | number
  /** The number or address as it may be shown. */
  to: string
  resendInS: number
}

export type CodeChannel = 'sms' | 'email' | 'app'

export interface LoginChallenge extends Challenge {
  via: CodeChannel
  others: CodeChannel[]
}

/** The answer for a confirmed number that has no account yet. */
export interface SignupTicket {
  signupTicket: string
  phone: string
  canCreate?: boolean
  invitedBy?: { username: string; displayName: string }
}

export interface AuthOptions {
  /** The mobile number is the first door. */
  sms: boolean
  email: boolean
  phoneSignupRequired: boolean
  signup?: { limit: number; remaining: number; invitesOnly: boolean }
}

export type ContactFields = Pick<
  User,
  'phone' | 'email' | 'needsContact' | 'awaitingApproval' | 'abroadStatus' | 'contactDeadline'
>

export interface ContactState extends ContactFields {
  /** Above 0: no password is asked. */
  freshForS: number
  channels: { phone: boolean }
}

export interface AbroadThread {
  status: string
  email: string | null
  canReply: boolean
  messages: {
    id: string | number
    from: 'applicant' | 'team'
    kind: 'approved' | 'rejected' | 'message'
    body: string
  }[]
}

export interface Device {
  id: string | number
  current: boolean
  app: string
  os: string
  kind: 'phone' | 'desktop' | 'browser'
  activeNow: boolean
  lastActive: Time
  ip?: string
}

export interface TwoFactor {
  available: boolean
  enabled: boolean
  recoveryCodesLeft: number
}

export interface TwoFactorSetup {
  secret: string
  /** An otpauth: address. */
  uri: string
}

export interface RecoveryCodes {
  recoveryCodes: string[]
  recoveryCodesLeft: number
}

export interface UsernameState {
  mayChange: boolean
  nextChangeAt: Iso | null
  days: number
  passwordNeeded: boolean
}

export interface RemovalState {
  ownedServers: { id: number; name: string }[]
  isAdmin: boolean
  graceDays: number
}

// People

export interface Person {
  id: number
  username: string
  displayName: string
  avatar: Path | null
  isOnline: boolean
}

export interface Friendship {
  /** Of the request. */
  id: number
  /** The other one. */
  user: Person
}

export interface BlockedPerson {
  id: number
  username: string | null
  displayName: string
  avatar: Path | null
}

export interface Contact {
  id: number
  /** null: the number has no account. */
  userId: number | null
  phone: string
  firstName: string
  lastName: string
  ownName: string | null
  avatar: Path | null
  /** Absent or null: presence is not shown. */
  isOnline?: boolean | null
  status: Presence
  lastSeen: Time | null
  joinedAt: Time | null
  source: 'phone' | 'manual'
}

export interface ContactList {
  contacts: Contact[]
  notOnTavik: number
}

export interface ContactItem {
  phone: string
  firstName: string
  lastName: string
}

export interface ContactSyncBody {
  device: string
  full: boolean
  base: string | null
  digest: string
  items: ContactItem[]
  removed: string[]
}

export interface ContactSyncAnswer {
  /** `i`: place in the sent items. */
  onTavik: { i: number; userId: number; name: string; avatar: Path | null }[]
  /** How many at the end of the sent items are not done yet. */
  deferred: number
  retryAfterS: number
  digest: string
}

export interface Feedback {
  id: number
  kind: 'bug' | 'idea'
  text: string
  createdAt: Time
  status: 'new' | 'done'
  decision: 'accepted' | 'declined' | null
  reply: string | null
}

// Chats

export interface ChatPartner {
  id: number
  username: string
  displayName: string
  avatar: Path | null
  isOnline: boolean
  status: Presence
  lastSeen: Time | null
  isVerified?: boolean
  isSystem?: boolean
}

export interface Conversation {
  id: number
  type: 'private' | 'group'
  createdAt: Time
  /** In a private chat the other person's, as the avatar. */
  name: string
  avatar: Path | null
  /** Groups only. */
  description: string | null
  otherUser: ChatPartner | null
  memberCount: number
  isOwner: boolean
  /** The user's own saved messages. */
  isSaved: boolean
  /** The official, read-only chat. */
  isService: boolean
  isPinned: boolean
  mutedUntil: Mute
  unreadCount: number
  mentionCount: number
  manualUnread: boolean
  /** Messages up to this id are hidden for this user. */
  clearedId: number | null
  lastMessage: string | null
  lastMessageId: number | null
  lastMessageTime: Time | null
  lastMessageType: MessageType | 'voice' | null
  lastSenderId: number | null
  lastSenderName: string | null
}

export interface ChatMember extends Person {
  status: Presence
  bio: string | null
  role: 'owner' | 'admin' | 'member'
  isBot: boolean
}

export interface ChatInfo {
  type: 'private' | 'group'
  name: string
  avatar: Path | null
  description: string | null
  members: ChatMember[]
}

export interface GroupInvite {
  code: string
  expiresAt: Time
}

/** A voice note is a 'file' with `meta.voice`. */
export type MessageType = 'text' | 'image' | 'video' | 'file' | 'system'

export interface ReplyPreview {
  id: number
  senderName: string
  type: MessageType
  content: string
  isDeleted: boolean
}

/** One person's reaction, as chats list them. */
export interface UserReaction {
  emoji: string
  userId: number
}

/** One emoji's count, as channels list them. */
export interface ReactionCount {
  e: string
  n: number
  me: boolean
}

export interface Message {
  id: number
  /** Of the two places one is set. */
  conversationId?: number
  channelId?: number
  /** At most 40 characters, echoed as the sender gave it. */
  clientId?: string
  senderId: number
  senderUsername: string
  senderName: string
  senderAvatar: Path | null
  senderIsBot?: boolean
  botApp?: boolean | object
  webhook?: { id: number }
  type: MessageType
  /** Text, caption or file name; '' for a GIF and when deleted. */
  content: string
  fileUrl: Path | null
  fileName: string | null
  /** In bytes. */
  fileSize: number | null
  replyTo: number | null
  replyPreview: ReplyPreview | null
  forwardedFromName: string | null
  /** Chats only: pictures and videos sent together. */
  albumId: string | null
  /** Then the content is '' and file fields and meta are null; id and place stay. */
  isDeleted: boolean
  isEdited: boolean
  /** Own message: read by the other side. */
  isSeen: boolean
  /** Own voice note: played by the other side; a foreign one: played by this user. */
  listened: boolean
  /** Per person in chats, counted in channels; missing in channel events. */
  reactions?: UserReaction[] | ReactionCount[]
  pinned?: true
  meta: MessageMeta | null
  createdAt: Time
}

export interface Mention {
  /** Place and length in UTF-16 units, "@" included. */
  o: number
  l: number
  /** The name when sent. */
  n: string
  /** One of user, role and special word. */
  u?: number
  r?: number
  e?: 'everyone' | 'here'
  /** Colour of the role. */
  c?: string
}

export interface VoiceMeta {
  /** Seconds to 0.1, from 0.3 to 7200. */
  d?: number
  /** Base64 of up to 128 bytes, each 0 to 31. */
  w?: string
}

export interface MessageMeta {
  mentions?: Mention[]
  voice?: VoiceMeta
  gif?: GifItem
  /** By emoji id, for the tokens <:name:id> and <a:name:id>. */
  emojis?: Record<string, { n: string; a: boolean }>
  webhook?: { id: number }
  /** Who ran which command. */
  interaction?: { name: string; user: { name: string } }
  bot?: MusicCard
  embeds?: Embed[]
  components?: ComponentRow[]
  /** The content only repeats the embeds and is hidden. */
  embedsFallback?: boolean
}

export interface GifItem {
  /** 4 to 40 letters and digits. */
  id: string
  kind: 'gif' | 'sticker'
  title: string
  by: string
  w: number
  h: number
  src?: string
  video: boolean
  still: string | null
}

export interface GifPage {
  items: GifItem[]
  /** The next offset, absent at the end. */
  next?: number
}

export interface SearchHit {
  id: number
  content: string
  createdAt: Time
  senderId: number
  senderName: string
}

// Servers

export type ServerRank = 'owner' | 'admin' | 'member'

export interface Server {
  id: number
  name: string
  icon: Path | null
  ownerId: number
  myRole: ServerRank
  memberCount: number
  /** Of unmuted channels that are not voice. */
  unreadCount: number
  mentionCount: number
  mutedUntil: Mute
  mutedChannels: Record<number, Mute>
  inviteCode?: string
  isVerified?: boolean
}

export interface FoundServer {
  id: number
  name: string
  description: string | null
  icon: Path | null
  banner: Path | null
  memberCount: number
  isMember: boolean
}

export interface ServerSection {
  id: number
  name: string
  position: number
}

export interface ServerDetail extends Server {
  description: string | null
  banner: Path | null
  myPermissions: number
  myRoleIds: number[]
  myTopPosition?: number
  timeoutUntil: Time | null
  roles: ServerRole[]
  sections: ServerSection[]
  /** Those the user may see. */
  channels: Channel[]
}

export type ChannelType = 'text' | 'voice' | 'announce' | 'forum'

export interface Channel {
  id: number
  name: string
  type: ChannelType
  description: string | null
  position: number
  sectionId: number | null
  /** Voice: seats, 0 for no limit. */
  userLimit: number
  unreadCount: number
  mentionCount: number
  mutedUntil: Mute
  /** Replaces the server's bits entirely in this channel. */
  myPermissions?: number
}

export interface ServerRole {
  id: number
  name: string
  /** '' or "#rrggbb" */
  color: string
  position: number
  permissions: number
  mentionable: boolean
  isDefault: boolean
  managed: boolean
  botId: number | null
}

export interface ServerMember {
  userId: number
  username: string
  nickname: string | null
  displayName: string | null
  avatar: Path | null
  isOnline: boolean
  isBot: boolean
  roles: number[]
  timeoutUntil: Time | null
  /** Locks set by a moderator. */
  voiceMuted: boolean
  voiceDeafened: boolean
}

export interface ServerBan {
  userId: number
  username: string
  displayName: string
  avatar: Path | null
  reason: string | null
}

export interface ServerOverview {
  servers: Record<number, ServerLife>
}

export interface ServerLife {
  online: number
  voice: { id: number; name: string }[]
  /** false: the user may not join voice. */
  connect: boolean
}

export const P = {
  VIEW_CHANNELS: 1,
  MANAGE_CHANNELS: 2,
  MANAGE_ROLES: 4,
  MANAGE_SERVER: 8,
  VIEW_AUDIT_LOG: 16,
  CREATE_INVITE: 32,
  CHANGE_NICKNAME: 64,
  MANAGE_NICKNAMES: 128,
  KICK_MEMBERS: 256,
  BAN_MEMBERS: 512,
  SEND_MESSAGES: 1024,
  ATTACH_FILES: 2048,
  ADD_REACTIONS: 4096,
  MANAGE_MESSAGES: 8192,
  CONNECT: 32768,
  SPEAK: 65536,
  VIDEO: 131072,
  MOVE_MEMBERS: 262144,
  MENTION_EVERYONE: 524288,
  MANAGE_WEBHOOKS: 1048576,
  MANAGE_EXPRESSIONS: 2097152,
  MUTE_MEMBERS: 4194304,
  DEAFEN_MEMBERS: 8388608,
  MODERATE_MEMBERS: 16777216,
  /** Grants every right. */
  ADMINISTRATOR: 1073741824,
} as const

/** Every bit of `P` together. */
export const ALL_PERMISSIONS = 1107279871
/** See, send, invite and connect: held where no bits are sent. */
export const DEFAULT_PERMISSIONS = P.VIEW_CHANNELS | P.SEND_MESSAGES | P.CREATE_INVITE | P.CONNECT

/** The most the service takes; texts in characters. */
export const LIMITS = {
  usernameMin: 4,
  username: 30,
  passwordMin: 6,
  password: 128,
  displayName: 50,
  bio: 200,
  groupMembers: 200,
  groupName: 100,
  groupDescription: 300,
  serverName: 100,
  serverDescription: 1000,
  channelName: 100,
  channelTopic: 1024,
  serversPerUser: 10,
  pinsPerChannel: 50,
  reactionKinds: 20,
  usernameChangeDays: 15,
  deletionGraceDays: 14,
  feedbackMin: 10,
  feedback: 2000,
  reportNote: 500,
  abroadNoteMin: 2,
  abroadNote: 300,
  abroadReply: 4000,
  contacts: 10_000,
  contactsPerUpload: 5000,
  clientId: 40,
  poke: 100,
} as const

// Calls

export type CallScope = 'conv' | 'channel'
export type CallType = 'audio' | 'video'

export interface VoicePerson {
  userId: number
  name: string
  username: string
  avatar: Path | null
  /** Own switches. */
  muted: boolean
  deafened: boolean
  /** Muted and deafened by a moderator. */
  sm: boolean
  sd: boolean
  bot?: boolean
}

export interface CallParticipant {
  userId: number
  name: string
  username: string
  avatar: Path | null
  state: 'connected' | 'connecting' | 'reconnecting'
  /** In ms. */
  ping: number | null
  muted: boolean
  deafened: boolean
  /** Shares the screen. */
  sh: boolean
  ringing?: boolean
}

export interface CallInvite {
  userId: number
  state: 'ringing' | 'answered' | 'declined' | 'expired'
}

/** The JSON text of a system message that tells of a call. */
export interface CallRecord {
  event: 'call_started' | 'call_ended' | 'call_missed'
  callType?: 'video'
  /** In seconds. */
  duration?: number
}

// Badges and shop

export interface Badges {
  /** By user id. Built in: "admin", "streamer", "plus". */
  badges: Record<number, string[]>
  /** Tags have at most 14 characters. */
  defs: { id: string; tag: string; color: string }[]
}

/** Ids of the worn items: decoration, effect, name plate. */
export interface Worn {
  d?: number
  e?: number
  p?: number
}

/** `s` begins with "/uploads/". */
export type ShopItems = Record<number, { k: 'deco' | 'effect' | 'plate'; s: Path }>

export interface WornState {
  worn: Record<number, Worn>
  items: ShopItems
}

// Bots and channel apps

export interface BotCommand {
  name: string
  aliases: string[]
  required: boolean
  /** For DJs only. */
  dj: boolean
  arg: null | 'query' | 'position' | 'positions' | 'page' | 'mode' | 'time' | 'level'
}

export interface MusicBot {
  /** "music": the service's own. */
  key: string
  id: number
  name: string
  avatar: Path | null
  installed: boolean
  commands: BotCommand[]
}

export interface ChannelApp {
  id: number
  name: string
  username: string
  avatar: Path | null
  commands: AppCommand[]
}

export interface AppCommand {
  name: string
  description?: string
  options?: AppOption[]
}

export interface AppOption {
  name: string
  description?: string
  required?: boolean
  type: 'string' | 'integer' | 'number' | 'boolean' | 'user' | 'channel' | 'role'
  /** When present, the value must be one of them. */
  choices?: { name: string; value: string | number }[]
  minLength?: number
  maxLength?: number
  minValue?: number
  maxValue?: number
}

export interface EphemeralNote {
  channelId: number
  id?: string
  /** Missing: a music bot's note. */
  app?: boolean | object
  senderName: string
  thinking?: boolean
  notice?: 'no_answer'
  content?: string
  meta?: MessageMeta
}

export interface MusicCard {
  /** Missing: a notice. */
  kind?: 'nowplaying' | 'played' | 'queued' | 'playlist' | 'queue' | 'search' | 'lyrics' | 'help'
  by?: { name: string; cmd: string }
  /** Under nowplaying, queue and search. */
  components?: { buttons: MusicButton[] }[]
  track?: MusicTrack
  state?: MusicState
  /** Queued. */
  position?: number
  etaMs?: number
  /** Playlist; the title under lyrics too. */
  title?: string
  count?: number
  truncated?: boolean
  first?: MusicTrack
  /** Queue and search. */
  total?: number
  totalMs?: number
  now?: MusicTrack
  items?: MusicTrack[]
  page?: number
  pages?: number
  query?: string
  /** Lyrics. */
  artist?: string
  text?: string
  /** Help. */
  commands?: { name: string; arg: string | null; dj: boolean }[]
  /** A notice: the text "music.n." + key. */
  key?: string
  params?: Record<string, string | number>
  tone?: 'error' | 'warn'
}

export interface MusicButton {
  /** "music:pickall" and "music:pick:" + digit pick search results. */
  id: string
  /** A name (play, pause, skip …), or "n" and a digit. */
  icon: string
  style?: 'primary' | 'success' | 'danger'
  disabled?: boolean
}

export interface MusicState {
  paused: boolean
  positionMs: number
  /** Epoch ms at which `positionMs` held. */
  at: number
  loop: 'off' | 'track' | 'queue'
  autoplay: boolean
  volume: number
  queueCount: number
}

export interface MusicTrack {
  title: string
  author?: string
  url?: string
  art?: Path
  durationMs?: number
  /** youtube, soundcloud, spotify, file */
  source?: string
  via?: string
  requester?: { name: string }
  n?: number
}

/** Its pictures show only under "/uploads/". */
export interface Embed {
  title?: string
  url?: string
  description?: string
  /** 0xRRGGBB */
  color?: number
  author?: { name: string; url?: string; icon?: Path }
  fields?: { name: string; value: string; inline?: boolean }[]
  thumbnail?: Path
  image?: Path
  footer?: { text: string; icon?: Path }
  timestamp?: Iso | number
}

export interface ComponentRow {
  components: (ButtonComponent | SelectComponent)[]
}

export interface ButtonComponent {
  type: 2
  /** 5: a link. */
  style?: 1 | 2 | 3 | 4 | 5
  label?: string
  emoji?: string
  custom_id?: string
  url?: string
  disabled?: boolean
}

export interface SelectComponent {
  type: 3
  custom_id: string
  placeholder?: string
  min_values?: number
  max_values?: number
  disabled?: boolean
  options: { label: string; value: string; description?: string; emoji?: string; default?: boolean }[]
}

// Other REST answers

/** The body of every refusal. `error` is a Persian sentence, `code` a word. */
export interface Refusal {
  error: string
  code?: string
  retryAfterS?: number
  [more: string]: unknown
}

export interface Uploaded {
  url: Path
  /** The client's own name. */
  fileName: string
  fileSize: number
  type: 'image' | 'video' | 'file'
}

export interface PushConfig {
  enabled: boolean
  android?: { projectId: string; appId: string; apiKey: string; senderId: string }
  /** Several accounts on one device. */
  multi?: true
}

export interface AndroidRelease {
  /** "1.2.3" */
  version: string
  versionCode: number
  /** The package file. */
  apk: Path
  /** It is on Google Play. */
  play: boolean
}

// Socket

export interface SocketAuth {
  token: string
  /** 16 to 64 Base64url characters. */
  deviceId: string
  /** The app is in the background. */
  away: boolean
}

export interface VoiceInput {
  duration: number
  waveform?: string | null
}

export type GifChoice = Pick<GifItem, 'id' | 'kind'>

export interface SendMessage {
  tempId: string
  clientId: string
  conversationId: number
  content: string
  type: MessageType
  fileUrl: Path | null
  fileName: string | null
  fileSize: number | null
  replyTo: number | null
  forwardedFromName: string | null
  albumId?: string | null
  voice?: VoiceInput | null
  gif?: GifChoice | null
}

export interface SendChannelMessage {
  tempId: string
  clientId: string
  channelId: number
  content: string
  type: MessageType
  fileUrl?: Path | null
  fileName?: string | null
  fileSize?: number | null
  replyTo: number | null
  voice?: VoiceInput | null
  gif?: GifChoice | null
}

/** not_member, invalid, empty, blocked and service_chat are final; any other word: send again. */
export type SendAnswer = { ok: true; message: Message } | { ok: false; error: string }
/** forbidden, not_member, empty and invalid are final. `message` is a sentence. */
export type SendChannelAnswer = { ok: true; message: Message } | { ok: false; error: string; message: string }
export type OkAnswer = { ok: true } | { ok: false; error: string }

/** A music command names its `bot`, a command of a channel app its `app`. */
export type BotCommandCall =
  | {
      channelId: number
      bot: string
      name: string
      args: string
      lang: 'fa' | 'en'
      voiceChannelId: number | null
    }
  | {
      channelId: number
      app: number
      name: string
      options: Record<string, string | number | boolean>
      lang: 'fa' | 'en'
    }

export interface BotCommandAnswer {
  error?: string
  option?: string
  why?: 'missing' | 'type' | 'range' | 'length' | 'choice' | 'unknown' | 'not_found'
}

export interface BotComponentCall {
  channelId: number
  messageId: number
  customId: string
  /** Missing from a button. */
  values?: string[]
  lang: 'fa' | 'en'
  voiceChannelId: number | null
}

interface InConversation {
  conversationId: number
}
interface InChannel {
  channelId: number
}
interface ScopedCall {
  scope: CallScope
  id: number
}
/** `seat`: one per call and device, kept over reconnects. `lk`: 1 when LiveKit could be used now. */
interface Seat {
  seat: string
  lk: 0 | 1
}

export interface AudioHeader {
  codec: 'opus' | 'pcm-i16'
  seq: number
  ts?: number
  red?: number[]
}

export interface VideoFrame {
  frame: Bytes
  /** 1: a screen share. */
  screen: 0 | 1
}

export interface LiveKitNode {
  node: string
  g: number
}

/** Anything but these forms means the relay. */
export type VoiceTokenAnswer =
  | ({ kind: 'lk'; token: string; path: string } & LiveKitNode)
  | { kind: 'relay' }
  | { pending: true }
  | { error: string }

/** App to service. */
export interface ClientToServerEvents {
  'push:away': (payload: { away: boolean }) => void
  'user:setStatus': (payload: { status: Presence }) => void

  'conversation:join': (payload: InConversation) => void
  'message:send': (payload: SendMessage, ack: (answer: SendAnswer) => void) => void
  'message:edit': (payload: InConversation & { messageId: number; content: string }) => void
  'message:delete': (payload: InConversation & { messageId: number }) => void
  'message:react': (payload: InConversation & { messageId: number; emoji: string }) => void
  'message:seen': (payload: InConversation & { messageId: number }) => void
  'message:played': (payload: InConversation & { messageId: number }) => void
  'typing:start': (payload: InConversation) => void
  'typing:stop': (payload: InConversation) => void

  'channel:join': (channelId: number) => void
  'channel:leave': (channelId: number) => void
  'channel:typing:start': (channelId: number) => void
  'channel:typing:stop': (channelId: number) => void
  'channel:message': (payload: SendChannelMessage, ack: (answer: SendChannelAnswer) => void) => void
  'channel:read': (payload: InChannel & { messageId: number }) => void
  'channel:voice:queryServer': (payload: { serverId: number }) => void

  'bot:command': (payload: BotCommandCall, ack: (answer: BotCommandAnswer) => void) => void
  'bot:component': (payload: BotComponentCall, ack: (answer: BotCommandAnswer) => void) => void
  'bot:autocomplete': (payload: InChannel & { name: string; value: string; reqId: string | number }) => void
  'world:can': (payload: Record<string, never>, ack: (answer: { can: boolean }) => void) => void

  'call:initiate': (payload: InConversation & Seat & { callType: CallType }) => void
  'call:accept': (payload: InConversation & Seat) => void
  'call:join': (payload: ScopedCall & Seat & { callType: CallType }) => void
  'call:reject': (payload: InConversation & { reason?: 'busy' }) => void
  'call:end': (payload: InConversation) => void
  'call:queryParticipants': (payload: InConversation) => void
  'call:join-room': (payload: InConversation) => void
  'call:leave-room': (payload: InConversation) => void
  'channel:call:join': (payload: InChannel & Seat & { callType: CallType; mv: 1 }) => void
  'channel:call:leave': (payload: InChannel) => void
  'channel:call:move': (
    payload: { userId: number; fromChannelId: number; toChannelId: number },
    ack: (answer: OkAnswer) => void,
  ) => void
  'channel:call:disconnect': (
    payload: InChannel & { userId: number },
    ack: (answer: OkAnswer) => void,
  ) => void
  'call:selfState': (payload: ScopedCall & { muted: boolean; deafened: boolean }) => void
  'call:ping': (payload: ScopedCall & Seat & { t: number; rtt?: number; via: 'sio' | 'lk' }) => void
  'call:audio': (header: InConversation & AudioHeader, bytes: Bytes, redundant?: Bytes) => void
  'channel:call:audio': (header: InChannel & AudioHeader, bytes: Bytes, redundant?: Bytes) => void
  /** Answered with anything, and the service's clock in epoch ms. */
  'call:video-frame': (
    payload: InConversation & VideoFrame,
    ack: (answer: unknown, clock: number) => void,
  ) => void
  'channel:call:video-frame': (
    payload: InChannel & VideoFrame,
    ack: (answer: unknown, clock: number) => void,
  ) => void
  'call:video-off': (payload: InConversation) => void
  'channel:call:video-off': (payload: InChannel) => void
  'video:caps': (payload: { ack?: 1; off?: 1 }) => void
  'video:watch': (payload: { scr: number[] }) => void
  'call:poke': (
    payload: ScopedCall & { userId: number; text: string },
    ack: (answer: OkAnswer) => void,
  ) => void
  'voice:token': (
    payload: ScopedCall & { sb: 1; seat: string; lk: 1 },
    ack: (answer: VoiceTokenAnswer) => void,
  ) => void
  'voice:quality': (
    payload: ScopedCall & LiveKitNode & { frames: number; lost: number; late: number },
  ) => void
  'voice:unreachable': (
    payload: ScopedCall & LiveKitNode & { why: 'lk-load' | 'lk-connect' | 'lk-lost'; seat: string },
  ) => void
}

export interface UserStatus {
  userId: number
  isOnline: boolean
  status: Presence
  lastSeen: Time | null
}

export interface ChannelVoiceState {
  channelId: number
  serverId?: number
  participants: VoicePerson[]
}

export interface CallState {
  scope: CallScope
  /** Of the two places the one of the scope is set. */
  conversationId?: number
  channelId?: number
  active: boolean
  participants: CallParticipant[]
  invites: CallInvite[]
  callType: CallType
}

export interface IncomingCallEvent {
  conversationId: number
  callerId: number
  callerName: string
  callerAvatar: Path | null
  isGroup: boolean
  groupName: string | null
  callType: CallType
}

export interface MuteChange {
  kind: 'conv' | 'server' | 'channel'
  id: number
  serverId?: number
  mutedUntil: Mute
}

/** Service to app. */
export interface ServerToClientEvents {
  /** Sent at every connect; without it no call can be placed, answered or joined. */
  'voice:config': (payload: { transport: 'relay' | 'webrtc'; vadGate: boolean }) => void
  'session:revoked': () => void
  'account:banned': () => void
  'account:username': (payload: { username: string }) => void
  'user:statusSelf': (payload: { status: Presence }) => void

  'message:new': (message: Message) => void
  'message:sent': (payload: { tempId: string; clientId: string; message: Message }) => void
  'message:edited': (payload: InConversation & { messageId: number; content: string }) => void
  'message:deleted': (payload: InConversation & { messageId: number }) => void
  /** The whole list; here the person stands in `user_id`. */
  'message:reactions': (
    payload: InConversation & { messageId: number; reactions: { emoji: string; user_id: number }[] },
  ) => void
  'message:seen': (payload: InConversation & { messageId: number; userId: number }) => void
  'message:played': (payload: InConversation & { messageId: number; userId: number }) => void
  'conversation:read': (payload: InConversation) => void
  'typing:start': (
    payload: InConversation & { userId: number; username: string; displayName: string },
  ) => void
  'typing:stop': (payload: InConversation & { userId: number }) => void
  'user:status': (payload: UserStatus) => void
  'mute:changed': (payload: MuteChange) => void
  'chat:cleared': (payload: InConversation & { clearedId: number }) => void
  'conversation:deleted': (payload: InConversation) => void
  /** A null clears the field. */
  'group:updated': (
    payload: InConversation & { name?: string; avatar?: Path | null; description?: string | null },
  ) => void
  /** The payload says nothing: the app reloads its list. */
  'group:memberAdded': (payload: unknown) => void
  'group:memberRemoved': (payload: unknown) => void
  'group:youWereRemoved': (payload: InConversation & { reason: 'banned' | 'left' | 'removed' }) => void

  'server:changed': (payload: {
    serverId: number
    /** Without it anything may be new. */
    what?: 'server' | 'detail' | 'channels' | 'roles' | 'members'
  }) => void
  /** `reason`: kicked, banned, left and others. */
  'server:removed': (payload: { serverId: number; reason: string }) => void
  'server:read': (payload: { serverId: number }) => void
  /** `until` is null when the time-out is lifted. */
  'server:timeout': (payload: {
    serverId: number
    until: Time | null
    by: { name: string }
    reason?: string
  }) => void
  'server:voice:mod': (payload: { deaf: boolean; mute: boolean; by: { name: string } }) => void
  'channel:message:new': (message: Message) => void
  'channel:message:sent': (payload: { tempId: string; message: Message }) => void
  /** With `bot` the message is not marked edited and `meta` replaces the old one. */
  'channel:message:edited': (
    payload: InChannel & { messageId: number; content?: string; meta?: MessageMeta | null; bot?: true },
  ) => void
  'channel:message:deleted': (payload: InChannel & { messageId: number }) => void
  /** `n`: the new total. */
  'channel:reaction': (
    payload: InChannel & { messageId: number; e: string; n: number; userId: number; on: boolean },
  ) => void
  'channel:pin': (payload: InChannel & { messageId: number; pinned: boolean }) => void
  'channel:typing:start': (
    payload: InChannel & { userId: number; username: string; displayName: string },
  ) => void
  'channel:typing:stop': (payload: InChannel & { userId: number }) => void
  /** `light`: counts without a sound. */
  'channel:activity': (
    payload: InChannel & {
      serverId: number
      senderId: number
      messageId: number
      count?: number
      light?: boolean
    },
  ) => void
  'mention:new': (payload: InChannel & { serverId: number; senderId: number; messageId: number }) => void
  'channel:read': (payload: InChannel & { serverId: number; messageId: number }) => void
  'channel:voice:state': (payload: ChannelVoiceState) => void
  'channel:call:participants': (payload: ChannelVoiceState) => void
  'channel:voice:serverState': (payload: { serverId: number; states: ChannelVoiceState[] }) => void

  'bot:autocomplete': (payload: {
    reqId: string | number
    choices: { name: string; value: string }[]
  }) => void
  /** The same `id` replaces a note. */
  'bot:ephemeral': (note: EphemeralNote) => void
  'bot:ephemeral:gone': (payload: InChannel & { id: string }) => void
  'bot:commands': (payload: { serverId: number }) => void
  'contact:joined': (payload: { name: string }) => void
  'contacts:changed': () => void
  /** '' removes the nickname. */
  'nickname:changed': (payload: { userId: number; nickname: string }) => void
  'badges:changed': (payload: { userId: number; badges: string[] }) => void
  'badges:defs': (payload: Badges) => void
  'shop:worn': (payload: { userId: number; worn: Worn | null; items: ShopItems }) => void

  'call:incoming': (payload: IncomingCallEvent) => void
  'call:accepted': (payload: InConversation) => void
  'call:rejected': (payload: InConversation & { reason: 'declined' | 'busy' | 'blocked' | 'rate' }) => void
  'call:invites': (payload: InConversation & { invites: CallInvite[] }) => void
  /** Ends a ring; 'replaced' and 'left' also end the call on that device. */
  'call:cancelled': (payload: InConversation & { reason: string }) => void
  'call:ended': (payload: InConversation & { reason: string }) => void
  'call:state': (state: CallState) => void
  'call:pong': (payload: { t: number }) => void
  'channel:call:user_left': (payload: InChannel & { userId: number }) => void
  /** 'no_connect': no right to join voice. */
  'channel:call:refused': (payload: InChannel & { reason: string }) => void
  'channel:call:moved': (payload: {
    fromChannelId: number
    toChannelId: number
    toName: string
    by: { name: string }
    serverId: number
  }) => void
  /** `g` rises with every change. */
  'voice:node': (payload: ScopedCall & { g: number; kind: 'lk' | 'relay' }) => void
  'call:audio': (
    header: InConversation & AudioHeader & { senderId: number },
    bytes: Bytes,
    redundant?: Bytes,
  ) => void
  'channel:call:audio': (
    header: InChannel & AudioHeader & { senderId: number },
    bytes: Bytes,
    redundant?: Bytes,
  ) => void
  /** Soundboards; `st`: a number per sound. */
  'call:audio-sb': (
    header: InConversation & AudioHeader & { senderId: number; st: number },
    bytes: Bytes,
    redundant?: Bytes,
  ) => void
  'channel:call:audio-sb': (
    header: InChannel & AudioHeader & { senderId: number; st: number },
    bytes: Bytes,
    redundant?: Bytes,
  ) => void
  'meet:audio': (
    header: AudioHeader & { meetId: number | string; senderId: number },
    bytes: Bytes,
    redundant?: Bytes,
  ) => void
  'call:video-frame': (payload: InConversation & VideoFrame & { senderId: number }, ack: () => void) => void
  'channel:call:video-frame': (
    payload: InChannel & VideoFrame & { senderId: number },
    ack: () => void,
  ) => void
  'call:video-off': (payload: InConversation & { senderId: number }) => void
  'channel:call:video-off': (payload: InChannel & { senderId: number }) => void
  /** `at`: epoch ms. */
  'call:poked': (payload: {
    from: { id: number; name: string; avatar: Path | null }
    at: number
    text: string
  }) => void
}
