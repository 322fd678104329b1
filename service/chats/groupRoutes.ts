/*
 * Answers the requests about groups: making and changing them, adding, removing and banning
 * members, and joining by link. The handlers share the chat record in the service's world and
 * change it in place. They check first and change afterwards, so a refusal leaves the group as it
 * was; then they tell the devices concerned and, for most changes, write a line into the chat.
 * Leaving, removal and banning all run through removeMember, and whoever is banned can come back
 * neither by link nor by being added until the ban is lifted.
 */
import { LIMITS, type BlockedPerson, type GroupInvite } from '@/core/protocol'
import { areFriends, canBeReached, isBlockedBetween, nameOf, namesOf } from '../accounts/accounts'
import { DAY } from '../base/clock'
import { idOf, type Fields } from '../base/fields'
import { badRequest, refuse } from '../base/refusal'
import type { Routes } from '../base/routes'
import { randomText } from '../base/secrets'
import { sentence } from '../base/sentences'
import type { Service } from '../base/service'
import type { Account, Chat } from '../base/world'
import { putOutOfCall } from '../calls/chatCalls'
import { isFileAddress } from '../files/fileAddress'
import { groupOf, newChat, newSeat, writeGroupLine } from './chats'

const INVITE_MS = 7 * DAY

/** Groups: what they are called, who is in them, and their link. */
export function groupRoutes(service: Service): Routes {
  const accountOf = (id: number) => service.world.accounts.get(id)

  return {
    'POST /chats/group': ({ me, body }) => {
      const name = readName(body)
      const ids = body.raw('memberIds')
      // One malformed id refuses the whole request, while a well-formed id of somebody who can't
      // be added is only skipped further down.
      if (!Array.isArray(ids) || ids.some((id) => idOf(id) === null)) refuse(400, 'group.errMembersInvalid')
      // Repeated ids and the maker's own are dropped before counting, so they take up no room.
      const wanted = [...new Set(ids.map(Number))].filter((id) => id !== me.user.id)
      // The maker needs a seat as well, hence >=: with a limit of 10, nine others fit and ten are
      // refused. People who would be skipped later still count here.
      if (wanted.length >= LIMITS.groupMembers) refuseFull()
      const added = wanted.filter((id) => {
        const other = accountOf(id)
        return other !== undefined && mayAdd(service, me, other)
      })
      const chat = newChat(service, 'group', [me.user.id, ...added])
      Object.assign(chat, { name, ownerId: me.user.id })
      writeGroupLine(service, chat, me.user.id, sentence('chat.sys.created', { group: name }))
      service.live.tell(added, 'group:memberAdded', { conversationId: chat.id })
      // Tells the maker who was left out; the group exists even if that is everybody.
      return { conversationId: chat.id, skipped: wanted.filter((id) => !added.includes(id)) }
    },

    'PATCH /chats/:id': ({ me, params, body }) => {
      const chat = groupOf(service.world, params.id('id'), me.user.id)
      // Reading comes before assigning, so a refused value never reaches the chat.
      const change = readChange(body)
      Object.assign(chat, change)
      service.live.tell(chat.members.keys(), 'group:updated', { conversationId: chat.id, ...change })
      const name = isolatedName(me)
      // A new name or picture gets a line in the chat; a new description is only told to the
      // devices.
      if (change.name !== undefined) {
        writeGroupLine(service, chat, me.user.id, sentence('chat.sys.renamed', { name, group: change.name }))
      }
      if (change.avatar !== undefined) {
        const key = change.avatar === null ? 'chat.sys.pictureRemoved' : 'chat.sys.picture'
        writeGroupLine(service, chat, me.user.id, sentence(key, { name }))
      }
      return { name: chat.name, description: chat.description, avatar: chat.avatar }
    },

    'POST /chats/:id/leave': ({ me, params }) => {
      const chat = groupOf(service.world, params.id('id'), me.user.id)
      removeMember(service, chat, me, 'left')
      // A Map keeps the order of insertion, so the group passes to the member who has been in it
      // longest. Someone who left and came back stands at the end. When the last member goes, the
      // chat goes too.
      if (chat.members.size === 0) service.world.chats.delete(chat.id)
      else if (chat.ownerId === me.user.id) chat.ownerId = [...chat.members.keys()][0] ?? null
    },

    'POST /chats/:id/members': ({ me, params, body }) => {
      const chat = groupOf(service.world, params.id('id'), me.user.id)
      const other = accountOf(body.id('userId'))
      // Bots get the same answer as accounts that don't exist.
      if (!other || other.kind !== 'person' || !canBeReached(other)) refuse(404, 'error.userNotFound')
      // Unlike the making of a group, which skips people silently, adding one person gives the
      // reason for each refusal. The order of the checks decides which reason is given when
      // several apply.
      if (chat.members.has(other.user.id)) refuse(400, 'group.errAlreadyMember')
      if (chat.banned.has(other.user.id)) refuse(403, 'group.errBanned', { code: 'banned' })
      if (isBlockedBetween(service.world, me.user.id, other.user.id)) refuse(403, 'group.errCannotAdd')
      if (!areFriends(service.world, me.user.id, other.user.id)) {
        refuse(403, 'group.errNotFriend', { code: 'not_friend' })
      }
      if (other.user.groupAddPrivacy === 'nobody') refuse(403, 'group.errPrivacy', { code: 'privacy' })
      if (chat.members.size >= LIMITS.groupMembers) refuseFull()
      chat.members.set(other.user.id, newSeat())
      // The seat is set before this, so the new member's devices are told as well.
      service.live.tell(chat.members.keys(), 'group:memberAdded', { conversationId: chat.id })
      const names = { actor: isolatedName(me), name: isolatedName(other) }
      writeGroupLine(service, chat, me.user.id, sentence('chat.sys.addedBy', names))
    },

    'DELETE /chats/:id/members/:userId': ({ me, params, query }) => {
      const chat = groupOf(service.world, params.id('id'), me.user.id)
      const isBan = query.raw('ban') === '1'
      if (chat.ownerId !== me.user.id) refuse(403, isBan ? 'group.errOwnerBans' : 'group.errOwnerRemoves')
      const other = accountOf(params.id('userId'))
      // Owners go by the leave route instead, which also passes the group on.
      if (other === me) refuse(400, 'group.errRemoveSelf')
      if (!other || !chat.members.has(other.user.id)) refuse(404, 'group.errNotMember')
      // The person has to be a member at this moment to be banned; the entry outlives the seat.
      if (isBan) chat.banned.add(other.user.id)
      removeMember(service, chat, other, isBan ? 'banned' : 'removed')
    },

    /** Asked by the web page behind the link: no screen of the app takes one. */
    'POST /chats/join/:code': ({ me, params }) => {
      const code = params.text('code', 100)
      const chat = [...service.world.chats.values()].find(({ invite }) => invite?.code === code)
      // An expired code gets the same answer as an unknown one, and a link is already dead at the
      // very moment it expires.
      if (!chat?.invite || chat.invite.expiresAt <= service.clock.time())
        refuse(404, 'group.errInviteInvalid')
      if (chat.banned.has(me.user.id)) refuse(403, 'group.errYouBanned')
      // Opening the link again succeeds without a second seat or line. This stands before the
      // check for room, so members of a full group get their answer too.
      if (chat.members.has(me.user.id)) return { name: chat.name }
      if (chat.members.size >= LIMITS.groupMembers) refuseFull()
      chat.members.set(me.user.id, newSeat())
      service.live.tell(chat.members.keys(), 'group:memberAdded', { conversationId: chat.id })
      writeGroupLine(service, chat, me.user.id, sentence('chat.sys.joinedLink', { name: isolatedName(me) }))
      return { name: chat.name }
    },

    'GET /chats/:id/bans': ({ me, params }): BlockedPerson[] => {
      const chat = ownGroup(service, me, params.id('id'), 'group.errOwnerBans')
      return namesOf(service.world, chat.banned)
    },

    'DELETE /chats/:id/bans/:userId': ({ me, params }) => {
      const chat = ownGroup(service, me, params.id('id'), 'group.errOwnerBans')
      // Lifting a ban gives no seat back; the person has to join or be added again.
      if (!chat.banned.delete(params.id('userId'))) refuse(404, 'group.errNotBanned')
    },

    'GET /chats/:id/invite': ({ me, params }): GroupInvite => {
      const chat = groupOf(service.world, params.id('id'), me.user.id)
      // Any member who asks gets the current link as long as it lives; a missing or expired one is
      // replaced on the spot.
      if (!chat.invite || chat.invite.expiresAt <= service.clock.time()) chat.invite = newInvite(service)
      return chat.invite
    },

    'POST /chats/:id/invite/reset': ({ me, params }): GroupInvite => {
      const chat = ownGroup(service, me, params.id('id'), 'group.errOwnerLink')
      // There is one invite per chat, so the old code stops working at once.
      chat.invite = newInvite(service)
      return chat.invite
    },
  }
}

/** People's names stand between marks that keep their direction. */
function isolatedName(account: Account): string {
  // The first mark starts an isolate that takes its direction from the name's first strong letter,
  // and the second ends it. A Latin name inside a Persian line thus leaves the words around it in
  // order.
  return `\u2068${nameOf(account)}\u2069`
}

function ownGroup(
  service: Service,
  me: Account,
  id: number,
  refusal: 'group.errOwnerBans' | 'group.errOwnerLink',
): Chat {
  const chat = groupOf(service.world, id, me.user.id)
  return chat.ownerId === me.user.id ? chat : refuse(403, refusal)
}

function mayAdd(service: Service, me: Account, other: Account): boolean {
  return (
    canBeReached(other) &&
    areFriends(service.world, me.user.id, other.user.id) &&
    other.user.groupAddPrivacy !== 'nobody'
  )
}

function removeMember(
  service: Service,
  chat: Chat,
  account: Account,
  reason: 'left' | 'removed' | 'banned',
): void {
  // Whoever leaves is the actor of the line; removals and bans are the owner's doing.
  const actorId = reason === 'left' ? account.user.id : (chat.ownerId ?? account.user.id)
  chat.members.delete(account.user.id)
  chat.admins.delete(account.user.id)
  putOutOfCall(service, chat, account.user.id)
  // The account is no longer among the members by now, so the event for the others would miss it,
  // and it is told separately with the reason.
  service.live.tell([account.user.id], 'group:youWereRemoved', { conversationId: chat.id, reason })
  service.live.tell(chat.members.keys(), 'group:memberRemoved', { conversationId: chat.id })
  writeGroupLine(service, chat, actorId, sentence(`chat.sys.${reason}`, { name: isolatedName(account) }))
}

function newInvite(service: Service): GroupInvite {
  return { code: randomText(9), expiresAt: service.clock.time(INVITE_MS) }
}

function readName(body: Fields): string {
  const name = body.optionalText('name')?.trim()
  if (!name) refuse(400, 'group.errNameNeeded')
  // Spreading counts code points, not UTF-16 units: "👍" counts as 1 although its length is 2.
  return [...name].length > LIMITS.groupName ? refuse(400, 'group.errNameLong') : name
}

function readChange(body: Fields): { name?: string; description?: string | null; avatar?: string | null } {
  // One request changes one field: a name wins over a description, and that over an avatar.
  // Whatever else came along is ignored.
  if (body.has('name')) return { name: readName(body) }
  if (body.has('description')) {
    // A description of blanks becomes null, which clears it.
    const description = body.optionalText('description')?.trim() || null
    return [...(description ?? '')].length > LIMITS.groupDescription ? badRequest() : { description }
  }
  const avatar = body.has('avatar') ? body.optionalText('avatar') : refuse(400, 'error.nothingToChange')
  return avatar === null || isFileAddress(avatar) ? { avatar } : badRequest()
}

function refuseFull(): never {
  return refuse(400, 'group.errFull', {}, { n: LIMITS.groupMembers })
}
