import { P, type ServerBan, type ServerMember, type ServerRole } from '@/core/protocol'
import { isOnline, nameOf } from '../accounts/accounts'
import { SECOND } from '../base/clock'
import { refuse } from '../base/refusal'
import type { Call, Routes } from '../base/routes'
import type { Service } from '../base/service'
import type { Account, Community, CommunitySeat } from '../base/world'
import { closeLostRooms, communityOf, communityToManage, tellMembers } from './communities'
import { holds, isServerAdmin, serverRights, topPosition } from './serverRights'
import { leaveVoice, tellVoices } from './voiceRooms'

const TIMEOUTS_S = [60, 300, 600, 3600, 86_400, 604_800]

/** Members of a server, and what those with a higher role may do to them. */
export function moderationRoutes(service: Service): Routes {
  /** A member that the caller may restrain. */
  const restrained = (call: Call, rights: number) => {
    const { me, params } = call
    const community = communityToManage(service, params.id('id'), me.user.id, rights)
    const userId = params.id('userId')
    const seat = community.members.get(userId)
    const account = service.world.accounts.get(userId)
    if (!seat || !account) refuse(404, 'srv.errMemberNotFound')
    if (userId === me.user.id) refuse(400, 'mod.errSelf', { code: 'self' })
    if (account.kind === 'bot') refuse(400, 'mod.errBot', { code: 'bot' })
    if (isServerAdmin(community, userId)) refuse(403, 'mod.errAdmin', { code: 'admin' })
    if (!outranks(community, me, userId)) refuse(403, 'mod.errHierarchy', { code: 'hierarchy' })
    return { community, seat, userId }
  }

  const setTimeOut = (call: Call, until: string | null) => {
    const { community, seat, userId } = restrained(call, P.MODERATE_MEMBERS)
    seat.timeoutUntil = until
    closeLostRooms(service, community)
    const by = { name: nameOf(call.me) }
    service.live.tell([userId], 'server:timeout', { serverId: community.id, until, by })
    tellMembers(service, community, 'members')
  }

  const setRole = ({ me, params }: Call, on: boolean) => {
    const community = communityToManage(service, params.id('id'), me.user.id, P.MANAGE_ROLES)
    const userId = params.id('userId')
    const seat = community.members.get(userId)
    const role = community.roles.find((candidate) => candidate.id === params.id('roleId'))
    if (!seat) refuse(404, 'srv.errMemberNotFound')
    if (!role || role.isDefault) refuse(404, 'error.notFound')
    checkRole(service, community, me, role)
    seat.roles = [...seat.roles.filter((id) => id !== role.id), ...(on ? [role.id] : [])]
    closeLostRooms(service, community)
    service.live.tell([userId], 'server:changed', { serverId: community.id, what: 'detail' })
    tellMembers(service, community, 'members')
  }

  return {
    'GET /servers/:id/members': ({ me, params }): ServerMember[] => {
      const { community } = communityOf(service, params.id('id'), me.user.id)
      return [...community.members].flatMap(([userId, seat]) => {
        const account = service.world.accounts.get(userId)
        return account ? [memberView(service, account, seat)] : []
      })
    },

    'DELETE /servers/:id/members/:userId': ({ me, params, query }) => {
      const userId = params.id('userId')
      const isBan = query.raw('ban') === '1'
      if (userId === me.user.id) {
        const { community } = communityOf(service, params.id('id'), me.user.id)
        if (community.ownerId === userId) refuse(400, 'srv.errOwnerNoKick')
        removeFromServer(service, community, userId, 'left')
        return
      }
      const right = isBan ? P.BAN_MEMBERS : P.KICK_MEMBERS
      const community = communityToManage(service, params.id('id'), me.user.id, right)
      if (community.ownerId === userId) refuse(403, isBan ? 'srv.errOwnerNoBan' : 'srv.errOwnerNoKick')
      if (!community.members.has(userId)) refuse(404, 'srv.errMemberNotFound')
      if (!outranks(community, me, userId)) refuse(403, 'srv.errRoleRank')
      if (isBan) community.banned.set(userId, null)
      removeFromServer(service, community, userId, isBan ? 'banned' : 'kicked')
    },

    'GET /servers/:id/bans': ({ me, params }): ServerBan[] => {
      const community = communityToManage(service, params.id('id'), me.user.id, P.BAN_MEMBERS)
      return [...community.banned].flatMap(([userId, reason]) => {
        const account = service.world.accounts.get(userId)
        if (!account) return []
        const { username, displayName, avatar } = account.user
        return [{ userId, username, displayName, avatar, reason }]
      })
    },

    'DELETE /servers/:id/bans/:userId': ({ me, params }) => {
      const community = communityToManage(service, params.id('id'), me.user.id, P.BAN_MEMBERS)
      if (!community.banned.delete(params.id('userId'))) refuse(404, 'error.notFound')
    },

    'PUT /servers/:id/members/:userId/roles/:roleId': (call) => setRole(call, true),
    'DELETE /servers/:id/members/:userId/roles/:roleId': (call) => setRole(call, false),

    'PUT /servers/:id/members/:userId/timeout': (call) => {
      const seconds = call.body.number('seconds')
      if (!TIMEOUTS_S.includes(seconds)) refuse(400, 'mod.errFailed', { code: 'bad_duration' })
      setTimeOut(call, service.clock.time(seconds * SECOND))
    },
    'DELETE /servers/:id/members/:userId/timeout': (call) => setTimeOut(call, null),

    'PUT /servers/:id/members/:userId/voice': (call) => {
      const isMute = call.body.has('mute')
      const on = call.body.flag(isMute ? 'mute' : 'deaf')
      const community = communityToManage(
        service,
        call.params.id('id'),
        call.me.user.id,
        isMute ? P.MUTE_MEMBERS : P.DEAFEN_MEMBERS,
      )
      const userId = call.params.id('userId')
      const seat = community.members.get(userId) ?? refuse(404, 'srv.errMemberNotFound')
      // No rank protects from these locks, but nobody silences the owner.
      if (userId === community.ownerId && userId !== call.me.user.id) {
        refuse(403, 'mod.errHierarchy', { code: 'hierarchy' })
      }
      if (isMute) seat.voiceMuted = on
      else seat.voiceDeafened = on
      const payload = { mute: seat.voiceMuted, deaf: seat.voiceDeafened, by: { name: nameOf(call.me) } }
      service.live.tell([userId], 'server:voice:mod', payload)
      for (const room of community.rooms) if (room.voices.has(userId)) tellVoices(service, room)
      tellMembers(service, community, 'members')
    },
  }
}

function removeFromServer(
  service: Service,
  community: Community,
  userId: number,
  reason: 'left' | 'kicked' | 'banned',
): void {
  community.members.delete(userId)
  for (const room of community.rooms) {
    leaveVoice(service, room, userId)
    service.live.leaveRoom(userId, room.id)
  }
  service.live.tell([userId], 'server:removed', { serverId: community.id, reason })
  tellMembers(service, community, 'members')
}

function outranks(community: Community, me: Account, userId: number): boolean {
  return topPosition(community, me.user.id) > topPosition(community, userId)
}

/** Nobody hands out what they do not hold themselves. */
function checkRole(service: Service, community: Community, me: Account, role: ServerRole): void {
  if (role.managed) refuse(400, 'mod.errManaged', { code: 'managed_role' })
  if (role.position >= topPosition(community, me.user.id))
    refuse(403, 'mod.errHierarchy', { code: 'hierarchy' })
  if (!holds(serverRights(service.clock, community, me.user.id), role.permissions)) {
    refuse(403, 'mod.errRolePerms', { code: 'missing_permission' })
  }
}

function memberView(service: Service, account: Account, seat: CommunitySeat): ServerMember {
  const { id: userId, username, displayName, avatar } = account.user
  const { nickname, roles, voiceMuted, voiceDeafened } = seat
  return {
    userId,
    username,
    nickname,
    displayName,
    avatar,
    isOnline: isOnline(service, account),
    isBot: account.kind === 'bot',
    roles,
    timeoutUntil: service.clock.running(seat.timeoutUntil),
    voiceMuted,
    voiceDeafened,
  }
}
