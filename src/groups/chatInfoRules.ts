import type { ChatInfo, ChatMember, User } from '@/core/protocol'
import { readPeople } from '@/core/session/userRecord'
import { isRecord, textOf, textOrNull } from '@/core/unknownValues'
import { parseUtc } from '@/i18n/format'
import type { Conversation } from '@/messaging/messages/records'

type Row = Partial<Pick<Conversation, 'name' | 'avatar'>>

const DAY = 24 * 60 * 60 * 1000
/** For a link whose end is not known. */
const USUAL_DAYS = 7

function readMember(value: unknown): ChatMember | [] {
  if (!isRecord(value) || !('username' in value)) return []
  const [person] = readPeople([value])
  if (!person) return []
  const { status, bio, role, isBot } = value
  return {
    ...person,
    status: status === 'online' || status === 'busy' ? status : 'offline',
    bio: textOrNull(bio),
    role: role === 'owner' || role === 'admin' ? role : 'member',
    isBot: isBot === true,
  }
}

/** Leaves out members who could not be drawn. */
export function readChatInfo(info: ChatInfo): ChatInfo {
  const members: unknown[] = Array.isArray(info.members) ? info.members : []
  return {
    ...info,
    name: textOf(info.name),
    avatar: textOrNull(info.avatar),
    description: textOrNull(info.description),
    members: members.flatMap(readMember),
  }
}

/** What the chats list knows of a chat. Of a group's members that is the user alone. */
export function infoFromRow(row: Conversation, user: User): ChatInfo {
  const { type, name, avatar, description, otherUser, isOwner } = row
  const known = { bio: null, isBot: false, role: 'member' } as const
  const me: ChatMember = { ...known, ...user, isOnline: true, role: isOwner ? 'owner' : 'member' }
  const other = otherUser ? [{ ...known, ...otherUser }] : []
  return { type, name, avatar, description, members: type === 'group' ? [me] : other }
}

/** The chats list hears of changes first; its word counts, also when it says that there is no picture. */
export function shownGroup(
  row: Row | undefined,
  info: Pick<ChatInfo, 'name' | 'avatar'>,
  unnamed: string,
): { name: string; avatar: string | null } {
  const avatar = row?.avatar === undefined ? info.avatar : row.avatar
  return { name: row?.name || info.name || unnamed, avatar: avatar || null }
}

export function daysLeft(expiresAt: unknown, now: number): number {
  const end = parseUtc(textOf(expiresAt))
  return end ? Math.max(1, Math.round((end.getTime() - now) / DAY)) : USUAL_DAYS
}
