import {
  ALL_PERMISSIONS,
  DEFAULT_PERMISSIONS,
  type Channel,
  type ChannelType,
  type FoundServer,
  type Mute,
  type Server,
  type ServerDetail,
  type ServerMember,
  type ServerRank,
  type ServerRole,
  type VoicePerson,
} from '@/core/protocol'
import { isRecord, numberOf as number, readId, textOf as text, textOrNull } from '@/core/unknownValues'
import { t } from '@/i18n/text'

const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
const ids = (value: unknown) => list(value).map(readId).filter(Boolean)

const readMute = (value: unknown): Mute => textOrNull(value)

/** The records that hold an id; the others would only break a screen. */
function readList<Item>(value: unknown, read: (item: unknown) => Item | null): Item[] {
  return list(value).flatMap((item) => read(item) ?? [])
}

export const readServers = (value: unknown): Server[] => readList(value, readServer)

export const readMembers = (value: unknown): ServerMember[] => readList(value, readMember)

export function readServer(value: unknown): Server | null {
  if (!isRecord(value) || !readId(value.id)) return null
  const mutes = Object.entries(isRecord(value.mutedChannels) ? value.mutedChannels : {})
  return {
    id: readId(value.id),
    name: text(value.name),
    icon: textOrNull(value.icon),
    ownerId: readId(value.ownerId),
    myRole: readRank(value.myRole),
    memberCount: number(value.memberCount),
    unreadCount: number(value.unreadCount),
    mentionCount: number(value.mentionCount),
    mutedUntil: readMute(value.mutedUntil),
    mutedChannels: Object.fromEntries(mutes.map(([id, mute]) => [id, readMute(mute)])),
    inviteCode: text(value.inviteCode) || undefined,
    isVerified: value.isVerified === true,
  }
}

export const readFoundServers = (value: unknown): FoundServer[] => readList(value, readFoundServer)

function readFoundServer(value: unknown): FoundServer | null {
  if (!isRecord(value) || !readId(value.id)) return null
  return {
    id: readId(value.id),
    name: text(value.name),
    description: textOrNull(value.description),
    icon: textOrNull(value.icon),
    banner: textOrNull(value.banner),
    memberCount: number(value.memberCount),
    isMember: value.isMember === true,
  }
}

const readRank = (value: unknown): ServerRank => (value === 'owner' || value === 'admin' ? value : 'member')

export function readServerDetail(value: unknown): ServerDetail | null {
  const server = readServer(value)
  if (!server || !isRecord(value)) return null
  const roleBits = server.myRole === 'member' ? DEFAULT_PERMISSIONS : ALL_PERMISSIONS
  return {
    ...server,
    description: textOrNull(value.description),
    banner: textOrNull(value.banner),
    myPermissions: typeof value.myPermissions === 'number' ? value.myPermissions : roleBits,
    myRoleIds: ids(value.myRoleIds),
    myTopPosition: typeof value.myTopPosition === 'number' ? value.myTopPosition : undefined,
    timeoutUntil: textOrNull(value.timeoutUntil),
    roles: readList(value.roles, readRole),
    sections: readList(value.sections, (section) =>
      isRecord(section) && readId(section.id)
        ? { id: readId(section.id), name: text(section.name), position: number(section.position) }
        : null,
    ),
    channels: readList(value.channels, readChannel),
  }
}

const isChannelType = (value: unknown): value is ChannelType =>
  value === 'text' || value === 'voice' || value === 'announce' || value === 'forum'

export function readChannel(value: unknown): Channel | null {
  if (!isRecord(value) || !readId(value.id)) return null
  return {
    id: readId(value.id),
    name: text(value.name),
    type: isChannelType(value.type) ? value.type : 'text',
    description: textOrNull(value.description),
    position: number(value.position),
    sectionId: readId(value.sectionId) || null,
    userLimit: number(value.userLimit),
    unreadCount: number(value.unreadCount),
    mentionCount: number(value.mentionCount),
    mutedUntil: readMute(value.mutedUntil),
    myPermissions: typeof value.myPermissions === 'number' ? value.myPermissions : undefined,
  }
}

function readRole(value: unknown): ServerRole | null {
  if (!isRecord(value) || !readId(value.id)) return null
  return {
    id: readId(value.id),
    name: text(value.name),
    color: text(value.color),
    position: number(value.position),
    permissions: number(value.permissions),
    mentionable: value.mentionable === true,
    isDefault: value.isDefault === true || value.is_default === true,
    managed: value.managed === true,
    botId: readId(value.botId) || null,
  }
}

export function readMember(value: unknown): ServerMember | null {
  if (!isRecord(value) || !readId(value.userId)) return null
  return {
    userId: readId(value.userId),
    username: text(value.username),
    nickname: textOrNull(value.nickname),
    displayName: textOrNull(value.displayName),
    avatar: textOrNull(value.avatar),
    isOnline: value.isOnline === true,
    isBot: value.isBot === true,
    roles: ids(value.roles),
    timeoutUntil: textOrNull(value.timeoutUntil),
    voiceMuted: value.voiceMuted === true,
    voiceDeafened: value.voiceDeafened === true,
  }
}

/** Of `name` and `username` one may be missing; each then stands for the other. */
export function readVoicePerson(value: unknown): VoicePerson | null {
  if (!isRecord(value) || !readId(value.userId)) return null
  const name = text(value.name)
  const username = text(value.username)
  return {
    ...value,
    userId: readId(value.userId),
    name: name || username,
    username: username || name,
    avatar: textOrNull(value.avatar),
    muted: value.muted === true,
    deafened: value.deafened === true,
    sm: value.sm === true,
    sd: value.sd === true,
  }
}

export const memberName = (member: Pick<ServerMember, 'nickname' | 'displayName' | 'username'>): string =>
  member.nickname || member.displayName || member.username

export const voiceName = ({ name, username }: Pick<VoicePerson, 'name' | 'username'>): string =>
  name || username || t('channel.unknownUser')
