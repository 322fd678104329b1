import { P, type ChannelType, type ServerRole } from '@/core/protocol'
import { randomSigns } from '../base/secrets'
import type { Service } from '../base/service'
import { nextId, type Community, type Room } from '../base/world'
import { storeMessage } from '../chats/messageStore'
import { newCommunitySeat } from './communities'

const INVITE_SIGNS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

/** What everybody may do unless a role or channel says otherwise. */
const EVERYBODY =
  P.VIEW_CHANNELS |
  P.CREATE_INVITE |
  P.CHANGE_NICKNAME |
  P.SEND_MESSAGES |
  P.ATTACH_FILES |
  P.ADD_REACTIONS |
  P.CONNECT |
  P.SPEAK |
  P.VIDEO

export function createCommunity(
  service: Service,
  given: Pick<Community, 'name' | 'ownerId'> & Partial<Community>,
): Community {
  const community: Community = {
    id: nextId(service.world),
    description: null,
    icon: null,
    banner: null,
    isPublic: false,
    isVerified: false,
    invites: new Map([[randomSigns(INVITE_SIGNS, 8), { expiresAt: null, usesLeft: null }]]),
    roles: [],
    sections: [],
    rooms: [],
    members: new Map(),
    banned: new Map(),
    ...given,
  }
  addRole(service, community, { name: 'everyone', permissions: EVERYBODY, isDefault: true })
  community.members.set(community.ownerId, newCommunitySeat(community))
  service.world.communities.set(community.id, community)
  return community
}

export function addRole(
  service: Service,
  community: Community,
  given: Pick<ServerRole, 'name' | 'permissions'> & Partial<ServerRole>,
): ServerRole {
  const role: ServerRole = {
    id: nextId(service.world),
    color: '',
    position: community.roles.length,
    mentionable: false,
    isDefault: false,
    managed: false,
    botId: null,
    ...given,
  }
  community.roles.push(role)
  return role
}

export function addSection(service: Service, community: Community, name: string) {
  const section = { id: nextId(service.world), name, position: community.sections.length }
  community.sections.push(section)
  return section
}

export function addRoom(
  service: Service,
  community: Community,
  name: string,
  type: ChannelType,
  given: Partial<Room> = {},
): Room {
  const room: Room = {
    id: nextId(service.world),
    serverId: community.id,
    name,
    type,
    description: null,
    position: community.rooms.length,
    sectionId: null,
    userLimit: 0,
    overrides: [],
    messages: [],
    voices: new Map(),
    ...given,
  }
  community.rooms.push(room)
  service.world.rooms.set(room.id, room)
  return room
}

/** Takes somebody in and writes their welcome in the first text channel. */
export function addMember(service: Service, community: Community, userId: number): Room | null {
  community.members.set(userId, newCommunitySeat(community))
  const room = community.rooms.find((candidate) => candidate.type === 'text') ?? null
  if (room) storeMessage(service, room, { senderId: userId, type: 'system', content: '' })
  return room
}
