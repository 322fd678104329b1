import { P, type Channel, type Server, type ServerDetail } from '@/core/protocol'
import { refuse, refuseCode } from '../base/refusal'
import type { Service } from '../base/service'
import type { Community, CommunitySeat, Room, StoredMessage } from '../base/world'
import { newestFirst } from '../chats/messageStore'
import { holds, isServerAdmin, roomRights, serverRights, topPosition, viewersOf } from './serverRights'
import { leaveVoice } from './voiceRooms'

/** The server and the user's place in it. To strangers it does not exist. */
export function communityOf(
  service: Service,
  id: number,
  userId: number,
): { community: Community; seat: CommunitySeat } {
  const community = service.world.communities.get(id)
  const seat = community?.members.get(userId)
  if (!community || !seat) refuse(404, 'srv.errNotFound')
  return { community, seat }
}

/** The same, for those who hold these rights. */
export function communityToManage(service: Service, id: number, userId: number, rights: number): Community {
  const { community } = communityOf(service, id, userId)
  if (!holds(serverRights(service.clock, community, userId), rights))
    refuseCode('missing_permission', {}, 403)
  return community
}

/** A channel the user may see, with the rights they have in it. */
export function roomOf(
  service: Service,
  id: number,
  userId: number,
): { community: Community; room: Room; rights: number } {
  const room = service.world.rooms.get(id)
  const community = room && service.world.communities.get(room.serverId)
  const rights = community ? roomRights(service.clock, community, room, userId) : 0
  if (!room || !community || rights === 0) refuse(404, 'srv.errChannelNotFound', { code: 'not_member' })
  return { community, room, rights }
}

export function newCommunitySeat(community: Community): CommunitySeat {
  return {
    nickname: null,
    roles: [],
    timeoutUntil: null,
    voiceMuted: false,
    voiceDeafened: false,
    mutedUntil: null,
    mutedRooms: new Map(),
    // Who comes has missed nothing.
    readIds: new Map(community.rooms.map((room) => [room.id, room.messages.at(-1)?.id ?? 0])),
  }
}

/** A row of the user's server list. */
export function serverOf(service: Service, community: Community, userId: number): Server {
  const { clock } = service
  const seat = community.members.get(userId)
  const channels = channelsOf(service, community, userId)
  const counted = channels.filter((channel) => channel.type !== 'voice' && channel.mutedUntil === null)
  const mutedRooms = [...(seat?.mutedRooms ?? [])].filter(([, until]) => clock.running(until) !== null)
  const code = [...community.invites.keys()][0]
  const role = isServerAdmin(community, userId) ? 'admin' : 'member'
  return {
    id: community.id,
    name: community.name,
    icon: community.icon,
    ownerId: community.ownerId,
    myRole: community.ownerId === userId ? 'owner' : role,
    memberCount: community.members.size,
    unreadCount: counted.reduce((sum, channel) => sum + channel.unreadCount, 0),
    mentionCount: channels.reduce((sum, channel) => sum + channel.mentionCount, 0),
    mutedUntil: clock.running(seat?.mutedUntil ?? null),
    mutedChannels: Object.fromEntries(mutedRooms),
    ...(code === undefined ? {} : { inviteCode: code }),
    isVerified: community.isVerified,
  }
}

/** An opened server, with the channels this user may see. */
export function serverDetailOf(service: Service, community: Community, userId: number): ServerDetail {
  const seat = community.members.get(userId)
  const top = topPosition(community, userId)
  return {
    ...serverOf(service, community, userId),
    description: community.description,
    banner: community.banner,
    myPermissions: serverRights(service.clock, community, userId),
    myRoleIds: seat?.roles ?? [],
    ...(Number.isFinite(top) ? { myTopPosition: top } : {}),
    timeoutUntil: service.clock.running(seat?.timeoutUntil ?? null),
    roles: community.roles,
    sections: community.sections,
    channels: channelsOf(service, community, userId),
  }
}

export function channelOf(service: Service, community: Community, room: Room, userId: number): Channel {
  const { id, name, type, description, position, sectionId, userLimit } = room
  const mutedUntil = service.clock.running(community.members.get(userId)?.mutedRooms.get(id) ?? null)
  const myPermissions = roomRights(service.clock, community, room, userId)
  const counts = unreadIn(community, room, userId)
  return { id, name, type, description, position, sectionId, userLimit, ...counts, mutedUntil, myPermissions }
}

export function isMentioned(community: Community, message: StoredMessage, userId: number): boolean {
  const roles = community.members.get(userId)?.roles ?? []
  return (
    message.meta?.mentions?.some(
      ({ u, r, e }) => e !== undefined || u === userId || (r !== undefined && roles.includes(r)),
    ) ?? false
  )
}

export function tellMembers(
  service: Service,
  community: Community,
  what: 'server' | 'detail' | 'channels' | 'roles' | 'members',
): void {
  service.live.tell(community.members.keys(), 'server:changed', { serverId: community.id, what })
}

/** After a change of rights: who no longer sees a channel stops hearing it, and nobody stays where they may not talk. */
export function closeLostRooms(service: Service, community: Community): void {
  for (const room of community.rooms) {
    for (const userId of room.voices.keys()) {
      if (!holds(roomRights(service.clock, community, room, userId), P.CONNECT)) {
        leaveVoice(service, room, userId)
      }
    }
    const viewers = new Set(viewersOf(service.clock, community, room))
    for (const userId of community.members.keys()) {
      if (!viewers.has(userId)) service.live.leaveRoom(userId, room.id)
    }
  }
}

export function channelsOf(service: Service, community: Community, userId: number): Channel[] {
  return community.rooms
    .map((room) => channelOf(service, community, room, userId))
    .filter((channel) => channel.myPermissions !== 0)
}

function unreadIn(community: Community, room: Room, userId: number) {
  const read = community.members.get(userId)?.readIds.get(room.id) ?? 0
  let unreadCount = 0
  let mentionCount = 0
  for (const message of newestFirst(room.messages, read)) {
    if (message.senderId === userId || message.isDeleted) continue
    unreadCount += 1
    if (isMentioned(community, message, userId)) mentionCount += 1
  }
  return { unreadCount, mentionCount }
}
