import type {
  BlockedPerson,
  ChatInfo,
  Conversation,
  GroupInvite,
  Message,
  Mute,
  Path,
  SearchHit,
} from '@/core/protocol'
import { encodePart } from '@/core/textCut'
import { done, gone, list, record } from './apiAnswers'

/** No minutes: for ever. */
export type MuteChoice = { minutes: number | null } | { muted: false }
export type MuteAnswer = { mutedUntil: Mute }

export interface PageChoice {
  limit?: number
  before?: number
  after?: number
  /** The user is not reading: nothing counts as read. */
  peek?: boolean
}

type GroupChange = { name: string } | { description: string | null } | { avatar: Path | null }

function pageQuery({ limit = 50, before, after, peek }: PageChoice): string {
  const parts = [`limit=${limit}`]
  if (before) parts.push(`before=${before}`)
  if (after) parts.push(`after=${after}`)
  if (peek) parts.push('peek=1')
  return parts.join('&')
}

export const chatsApi = {
  conversations: () => list<Conversation>('GET', '/chats'),
  messagesPage: (chatId: number, page: PageChoice = {}) =>
    list<Message>('GET', `/chats/${chatId}/messages?${pageQuery(page)}`),
  chatInfo: (chatId: number) => record<ChatInfo>('GET', `/chats/${chatId}/info`),
  /** `skipped`: members who were not added. */
  createGroup: (name: string, memberIds: number[]) =>
    record<{ conversationId: number; skipped?: number[] }>('POST', '/chats/group', { name, memberIds }),
  groupInvite: (chatId: number) => record<GroupInvite>('GET', `/chats/${chatId}/invite`),
  resetGroupInvite: (chatId: number) => record<GroupInvite>('POST', `/chats/${chatId}/invite/reset`),
  addMember: (chatId: number, userId: number) => done('POST', `/chats/${chatId}/members`, { userId }),
  removeMember: (chatId: number, userId: number) => gone('DELETE', `/chats/${chatId}/members/${userId}`),
  leaveChat: (chatId: number) => gone('POST', `/chats/${chatId}/leave`),
  /** Removes the member and bans them. */
  removeMemberBan: (chatId: number, userId: number) =>
    done('DELETE', `/chats/${chatId}/members/${userId}?ban=1`),
  editGroup: (chatId: number, body: GroupChange) =>
    record<Pick<Conversation, 'name' | 'description' | 'avatar'>>('PATCH', `/chats/${chatId}`, body),
  groupBans: (chatId: number) => list<BlockedPerson>('GET', `/chats/${chatId}/bans`),
  groupUnban: (chatId: number, userId: number) => gone('DELETE', `/chats/${chatId}/bans/${userId}`),
  deleteChat: (chatId: number) => gone('DELETE', `/chats/${chatId}`),
  muteChat: (chatId: number, body: MuteChoice) => record<MuteAnswer>('PUT', `/chats/${chatId}/mute`, body),
  /** The answer tells what was done, which may be less than asked. */
  clearChat: (chatId: number, forEveryone = false) =>
    record<{ clearedId: number; forEveryone: boolean }>(
      'POST',
      `/chats/${chatId}/clear`,
      forEveryone ? { forEveryone } : undefined,
    ),
  searchMessages: (chatId: number, query: string) =>
    list<SearchHit>('GET', `/chats/${chatId}/messages/search?q=${encodePart(query)}`),
  startPrivateChat: (userId: number) =>
    record<{ conversationId: number }>('POST', '/chats/private', { userId }),
}
