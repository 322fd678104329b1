import type {
  Channel,
  FoundServer,
  Message,
  Path,
  SearchHit,
  SendChannelMessage,
  Server,
  ServerBan,
  ServerDetail,
  ServerMember,
  ServerOverview,
} from '@/core/protocol'
import { clip, encodePart } from '@/core/textCut'
import { done, gone, list, record } from './apiAnswers'
import type { MuteAnswer, MuteChoice } from './apiChats'
import { sendOp } from './restClient'

const QUERY_LENGTH = 60

type ServerChange = { name: string; description: string | null } | { icon: Path | null }
type ChannelChange = { sectionId: number | null } | { name: string; topic?: string | null }
type Joined = Server & { alreadyMember?: boolean }

const memberPath = (serverId: number, userId: number) => `/servers/${serverId}/members/${userId}`
const putOrDelete = (on: boolean) => (on ? 'PUT' : 'DELETE')

export const serversApi = {
  myServers: () => list<Server>('GET', '/servers/mine'),
  server: (serverId: number) => record<ServerDetail>('GET', `/servers/${serverId}`),
  serverMembers: (serverId: number) => list<ServerMember>('GET', `/servers/${serverId}/members`),
  createServer: (name: string, description?: string) =>
    record<Server>('POST', '/servers', { name, description }),
  joinServer: (code: string) =>
    record<Joined>('POST', `/servers/join/${encodePart(code.trim().toUpperCase())}`),
  /** `userId`: the user's own. */
  leaveServer: (serverId: number, userId: number) => gone('DELETE', memberPath(serverId, userId)),
  muteServer: (serverId: number, body: MuteChoice) =>
    record<MuteAnswer>('PUT', `/servers/${serverId}/mute`, body),
  editServer: (serverId: number, body: ServerChange) => done('PATCH', `/servers/${serverId}`, body),
  deleteServer: (serverId: number) => gone('DELETE', `/servers/${serverId}`),
  discoverServers: (query = '') => {
    const words = clip(query.trim(), QUERY_LENGTH)
    return list<FoundServer>('GET', `/servers/discover${words ? `?q=${encodePart(words)}` : ''}`)
  },
  joinPublicServer: (serverId: number) => record<Joined>('POST', `/servers/${serverId}/join`),
  serversOverview: () => record<ServerOverview>('GET', '/servers/overview'),
  markServerRead: (serverId: number) => done('POST', `/servers/${serverId}/read`),
  serverBans: (serverId: number) => list<ServerBan>('GET', `/servers/${serverId}/bans`),
  serverUnban: (serverId: number, userId: number) => gone('DELETE', `/servers/${serverId}/bans/${userId}`),
  kickMember: (serverId: number, userId: number, ban = false) =>
    done('DELETE', `${memberPath(serverId, userId)}${ban ? '?ban=1' : ''}`),
  memberRole: (serverId: number, userId: number, roleId: number, on: boolean) =>
    done(putOrDelete(on), `${memberPath(serverId, userId)}/roles/${roleId}`),
  memberVoice: (serverId: number, userId: number, body: { mute: boolean } | { deaf: boolean }) =>
    done('PUT', `${memberPath(serverId, userId)}/voice`, body),
  /** null lifts the time-out. */
  memberTimeout: (serverId: number, userId: number, seconds: number | null) => {
    const path = `${memberPath(serverId, userId)}/timeout`
    return seconds === null ? done('DELETE', path) : done('PUT', path, { seconds })
  },
}

export const channelsApi = {
  muteChannel: (serverId: number, channelId: number, body: MuteChoice) =>
    record<MuteAnswer>('PUT', `/servers/${serverId}/channels/${channelId}/mute`, body),
  createChannel: (
    serverId: number,
    body: { name: string; type: 'text' | 'voice' | 'announce'; sectionId: number | null },
  ) => record<Channel>('POST', `/servers/${serverId}/channels`, body),
  editChannel: (serverId: number, channelId: number, body: ChannelChange) =>
    done('PATCH', `/servers/${serverId}/channels/${channelId}`, body),
  deleteChannel: (serverId: number, channelId: number) =>
    gone('DELETE', `/servers/${serverId}/channels/${channelId}`),
  createSection: (serverId: number, name: string) => done('POST', `/servers/${serverId}/sections`, { name }),
  editSection: (serverId: number, sectionId: number, name: string) =>
    done('PATCH', `/servers/${serverId}/sections/${sectionId}`, { name }),
  deleteSection: (serverId: number, sectionId: number) =>
    gone('DELETE', `/servers/${serverId}/sections/${sectionId}`),
  channelPins: async (channelId: number) => {
    const reply = await sendOp('GET', `/channels/${channelId}/pins`)
    return Array.isArray(reply) ? (reply as Message[]) : []
  },
  channelPin: (channelId: number, messageId: number, on: boolean) =>
    done(putOrDelete(on), `/channels/${channelId}/pins/${messageId}`),
  channelMessages: (channelId: number, before?: number, limit = 50) => {
    const query = `limit=${limit}${before ? `&before=${before}` : ''}`
    return list<Message>('GET', `/channels/${channelId}/messages?${query}`)
  },
  channelReaction: (channelId: number, messageId: number, emoji: string, on: boolean) =>
    done(putOrDelete(on), `/channels/${channelId}/messages/${messageId}/reactions/${encodePart(emoji)}`),
  /** The way for a message while the socket is down. */
  sendChannelMessage: (channelId: number, payload: SendChannelMessage) =>
    record<Message>('POST', `/channels/${channelId}/messages`, payload),
  searchChannel: (channelId: number, query: string) =>
    list<SearchHit>('GET', `/channels/${channelId}/messages/search?q=${encodePart(query)}`),
}
