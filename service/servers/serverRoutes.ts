/*
 * Answers the requests about whole servers: listing, finding, creating, joining, changing,
 * deleting, marking as read and muting. Membership is the members map of each community in
 * service.world, and both ways of joining, by invite code and by id, end in the same join helper.
 * Handlers change these shared objects directly and then tell the people concerned over
 * service.live or tellMembers. Refusals throw, so the checks have to stand before the first
 * change.
 */
import {
  LIMITS,
  P,
  type FoundServer,
  type Server,
  type ServerDetail,
  type ServerOverview,
} from '@/core/protocol'
import { isOnline } from '../accounts/accounts'
import type { Fields } from '../base/fields'
import { badRequest, refuse, refuseCode } from '../base/refusal'
import type { Routes } from '../base/routes'
import type { Service } from '../base/service'
import type { Account, Community } from '../base/world'
import { readMute } from '../chats/chatRoutes'
import { markRead } from '../chats/messageStore'
import { folded } from '../chats/messageViews'
import { isFileAddress } from '../files/fileAddress'
import {
  channelsOf,
  communityOf,
  communityToManage,
  serverDetailOf,
  serverOf,
  tellMembers,
} from './communities'
import { addMember, addRoom, createCommunity } from './newCommunity'
import { announceInRoom } from './roomMessages'
import { holds, serverRights } from './serverRights'
import { leaveVoice } from './voiceRooms'

/** The user's servers: finding, making, joining, changing and leaving them. */
export function serverRoutes(service: Service): Routes {
  // Walks all communities on every call; the length of the result is also what the limit per user
  // is measured against.
  const mine = (me: Account) => communities(service).filter((community) => community.members.has(me.user.id))

  const join = (me: Account, community: Community): Server & { alreadyMember: boolean } => {
    const userId = me.user.id
    // Being a member is looked at first, so joining again is answered as a success, whatever the
    // ban list or the limit says.
    if (community.members.has(userId)) return { ...serverOf(service, community, userId), alreadyMember: true }
    if (community.banned.has(userId)) refuse(403, 'srv.errBanned', { code: 'banned' })
    if (mine(me).length >= LIMITS.serversPerUser) refuse(400, 'srv.errMaxServers')
    const room = addMember(service, community, userId)
    // Read after addMember, so that the last message of the room it returned is the one announced.
    // Without a room, or with an empty one, nothing is announced.
    const welcome = room?.messages.at(-1)
    if (room && welcome) announceInRoom(service, community, room, welcome)
    tellMembers(service, community, 'members')
    return { ...serverOf(service, community, userId), alreadyMember: false }
  }

  return {
    'GET /servers/mine': ({ me }): Server[] =>
      mine(me).map((community) => serverOf(service, community, me.user.id)),

    'GET /servers/overview': ({ me }): ServerOverview => ({
      servers: Object.fromEntries(
        mine(me).map((community) => {
          // A member id without an account counts as offline. The caller is among the members and
          // is counted too.
          const online = [...community.members.keys()].filter((id) => {
            const account = service.world.accounts.get(id)
            return account !== undefined && isOnline(service, account)
          })
          const connect = holds(serverRights(service.clock, community, me.user.id), P.CONNECT)
          const voice = channelsOf(service, community, me.user.id)
            .filter(({ type }) => type === 'voice')
            .map(({ id, name }) => ({ id, name }))
          return [community.id, { online: online.length, voice, connect }]
        }),
      ),
    }),

    'GET /servers/discover': ({ me, query }): FoundServer[] => {
      // The search text and the names both go through folded, so they are compared in the same
      // form.
      const wanted = folded(query.optionalText('q', 100) ?? '')
      return communities(service)
        .filter((community) => community.isPublic && folded(community.name).includes(wanted))
        .map(({ id, name, description, icon, banner, members }) => {
          return {
            id,
            name,
            description,
            icon,
            banner,
            memberCount: members.size,
            isMember: members.has(me.user.id),
          }
        })
    },

    'POST /servers': ({ me, body }): Server => {
      const { name, description } = readNames(body)
      // The limit counts memberships, not ownership: servers joined earlier use up the same
      // allowance as those created here.
      if (mine(me).length >= LIMITS.serversPerUser) refuse(400, 'srv.errMaxServers')
      const community = createCommunity(service, { name, description, ownerId: me.user.id })
      // Both rooms are added before serverOf builds the answer from the community.
      addRoom(service, community, 'عمومی', 'text')
      addRoom(service, community, 'گفتگوی صوتی', 'voice')
      return serverOf(service, community, me.user.id)
    },

    'POST /servers/join/:code': ({ me, params }) => {
      // Upper-casing lets a code typed as abc123 find the invite ABC123. The pattern then demands
      // 6 to 16 letters or digits, although up to 40 characters are read.
      const code = params.text('code', 40).toUpperCase()
      if (!/^[A-Z0-9]{6,16}$/.test(code)) refuse(400, 'srv.errInviteCode')
      const community = communities(service).find((candidate) => candidate.invites.has(code))
      const invite = community?.invites.get(code)
      if (!community || !invite) refuse(404, 'srv.errInviteInvalid', { code: 'invalid' })
      // An invite ends at the very moment it names: with expiresAt 1000 it is refused at time 1000
      // and still good at 999. Null means no end.
      if (invite.expiresAt !== null && invite.expiresAt <= service.clock.time()) {
        refuse(400, 'srv.errInviteExpired', { code: 'expired' })
      }
      // Null stands for unlimited uses, so the comparison is with 0 and not with any falsy value.
      // These checks come before join, so a spent code is refused to members as well.
      if (invite.usesLeft === 0) refuse(400, 'srv.errInviteUsedUp', { code: 'used_up' })
      const answer = join(me, community)
      // Only a new member uses up the invite: usesLeft goes from 1 to 0, and the next caller is
      // refused above. If join refuses, this line is not reached and the count stays.
      if (!answer.alreadyMember && invite.usesLeft !== null) invite.usesLeft -= 1
      return answer
    },

    'POST /servers/:id/join': ({ me, params }) => {
      const community = service.world.communities.get(params.id('id'))
      if (!community) refuse(404, 'srv.errNotFound')
      // A member of a private server passes too, and gets the alreadyMember answer from join
      // instead of a refusal.
      const mayEnter = community.isPublic || community.members.has(me.user.id)
      return mayEnter ? join(me, community) : refuse(403, 'srv.errNotPublic', { code: 'not_public' })
    },

    'GET /servers/:id': ({ me, params }): ServerDetail => {
      const { community } = communityOf(service, params.id('id'), me.user.id)
      return serverDetailOf(service, community, me.user.id)
    },

    'PATCH /servers/:id': ({ me, params, body }) => {
      const community = communityToManage(service, params.id('id'), me.user.id, P.MANAGE_SERVER)
      // The icon is changed on its own: names in the same body are ignored. A null icon removes
      // the present one, any other value must pass isFileAddress.
      if (body.has('icon')) {
        const icon = body.optionalText('icon')
        if (icon !== null && !isFileAddress(icon)) badRequest()
        community.icon = icon
      } else {
        // Name and description are replaced together: a body without a description sets it to
        // null.
        Object.assign(community, readNames(body))
      }
      tellMembers(service, community, 'server')
    },

    'DELETE /servers/:id': ({ me, params }) => {
      const { community } = communityOf(service, params.id('id'), me.user.id)
      // Ownership itself is compared; the administrator permission is not enough to delete a
      // server.
      if (community.ownerId !== me.user.id) refuseCode('owner_only', {}, 403)
      // Voice rooms are emptied while the community is still registered, because tellVoices looks
      // it up by id and tells nobody once it is gone.
      for (const room of community.rooms) {
        for (const userId of room.voices.keys()) leaveVoice(service, room, userId)
      }
      service.world.communities.delete(community.id)
      for (const room of community.rooms) service.world.rooms.delete(room.id)
      // The community object still holds its members after leaving the world map. The owner is
      // left out, having the answer to this request.
      const others = [...community.members.keys()].filter((id) => id !== me.user.id)
      service.live.tell(others, 'server:removed', { serverId: community.id, reason: 'deleted' })
    },

    'POST /servers/:id/read': ({ me, params }) => {
      const { community } = communityOf(service, params.id('id'), me.user.id)
      for (const room of community.rooms) {
        // The id of the newest message marks the room as read up to its end; a room without
        // messages passes 0.
        markRead(service.world, room, me.user.id, room.messages.at(-1)?.id ?? 0)
      }
      service.live.tell([me.user.id], 'server:read', { serverId: community.id })
    },

    'PUT /servers/:id/mute': ({ me, params, body }) => {
      const { community, seat } = communityOf(service, params.id('id'), me.user.id)
      // The mute belongs to this member's seat in the server, so just the caller's own connections
      // are told.
      seat.mutedUntil = readMute(body, service.clock)
      const { mutedUntil } = seat
      service.live.tell([me.user.id], 'mute:changed', { kind: 'server', id: community.id, mutedUntil })
      return { mutedUntil }
    },

    'PUT /servers/:id/channels/:cid/mute': ({ me, params, body }) => {
      const { community, seat } = communityOf(service, params.id('id'), me.user.id)
      const id = params.id('cid')
      // Checked so that mutedRooms takes no ids of channels from other servers.
      if (!community.rooms.some((room) => room.id === id)) refuse(404, 'srv.errChannelNotFound')
      const mutedUntil = readMute(body, service.clock)
      seat.mutedRooms.set(id, mutedUntil)
      const change = { kind: 'channel', id, serverId: community.id, mutedUntil } as const
      service.live.tell([me.user.id], 'mute:changed', change)
      return { mutedUntil }
    },
  }
}

function communities(service: Service): Community[] {
  return [...service.world.communities.values()]
}

/**
 * Shared by creating and changing. Both texts are trimmed before they are measured, lengths count
 * code points, and a blank description becomes null while a blank name is refused.
 */
function readNames(body: Fields): { name: string; description: string | null } {
  const name = body.optionalText('name')?.trim()
  const description = body.optionalText('description')?.trim() || null
  if (!name) refuse(400, 'error.nameNeeded')
  if ([...name].length > LIMITS.serverName) refuse(400, 'error.nameInvalid')
  if ([...(description ?? '')].length > LIMITS.serverDescription) badRequest()
  return { name, description }
}
