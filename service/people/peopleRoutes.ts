/*
 * Serves search, profiles, blocking and friendship out of the shared world. A pending request and
 * a friendship are the same FriendLink, told apart by its accepted flag: from is the one who
 * asked, to the one who may answer. Asking adds a link, accepting flips the flag, and rejecting or
 * blocking replaces world.friendLinks with a list that lacks it.
 */
import type { BlockedPerson, Friendship, Person } from '@/core/protocol'
import {
  accountByUsername,
  areFriends,
  canBeReached,
  friendIds,
  isBlockedBetween,
  namesOf,
  personOf,
} from '../accounts/accounts'
import { refuse } from '../base/refusal'
import type { Routes } from '../base/routes'
import { sentence } from '../base/sentences'
import type { Service } from '../base/service'
import { nextId, type Account, type FriendLink } from '../base/world'
import { folded } from '../chats/messageViews'

const MOST_FOUND = 20

/** Finding people, friends and blocks. */
export function peopleRoutes(service: Service): Routes {
  // Drops links whose other side is missing or can't be reached. The id given out is the link's,
  // not the person's, and it is what accept and reject expect.
  const linkRows = (me: Account, links: FriendLink[]): Friendship[] =>
    links.flatMap((link) => {
      const other = service.world.accounts.get(link.from === me.user.id ? link.to : link.from)
      return other && canBeReached(other) ? [{ id: link.id, user: personOf(service, other) }] : []
    })

  /** A waiting request that this user may answer. */
  const requestFor = (me: Account, id: number): FriendLink => {
    const link = service.world.friendLinks.find((candidate) => candidate.id === id)
    // Someone outside the link gets the same 404 as for an unknown id, so they can't learn that a
    // request exists. The asker, who knows of it, gets 403 instead.
    if (!link || (link.from !== me.user.id && link.to !== me.user.id))
      refuse(404, 'friends.errRequestNotFound')
    if (link.to !== me.user.id) refuse(403, 'friends.errNotRecipient')
    if (link.accepted) refuse(400, 'friends.errNotPending')
    return link
  }

  return {
    'GET /users/search': ({ me, query }): Person[] => {
      const wanted = folded(query.text('q', 100)).replace(/^@/, '')
      // A lone "@" ends up empty here too. Without this return it would match everybody, since
      // every string includes the empty one.
      if (wanted === '') return []
      return [...service.world.accounts.values()]
        .filter((account) => account !== me && account.kind === 'person' && canBeReached(account))
        .filter((account) => !account.blocked.has(me.user.id))
        .filter(
          ({ user }) => folded(user.username).includes(wanted) || folded(user.displayName).includes(wanted),
        )
        .slice(0, MOST_FOUND)
        .map((account) => personOf(service, account))
    },

    'GET /users/blocked/list': ({ me }): BlockedPerson[] => namesOf(service.world, me.blocked),

    'POST /users/block/:id': ({ me, params }) => {
      const other = service.world.accounts.get(params.id('id'))
      if (!other || other === me || other.kind === 'system') refuse(404, 'error.userNotFound')
      me.blocked.add(other.user.id)
      // Ends a friendship as well as a request waiting in either direction. Unblocking later does
      // not bring the link back.
      service.world.friendLinks = service.world.friendLinks.filter((link) => !joins(link, me, other))
    },

    'DELETE /users/block/:id': ({ me, params }) => {
      me.blocked.delete(params.id('id'))
    },

    'GET /users/:id': ({ me, params }) => {
      const account = service.world.accounts.get(params.id('id'))
      if (!account || !canBeReached(account) || account.blocked.has(me.user.id))
        refuse(404, 'error.userNotFound')
      const { bio, banner } = account.user
      return { ...personOf(service, account), bio, banner }
    },

    'GET /friends': ({ me, query }) => {
      const accepted = query.oneOf('status', ['accepted', 'pending']) === 'accepted'
      const links = service.world.friendLinks.filter((link) => link.accepted === accepted)
      // Pending lists just the requests this user sent; those sent to them have their own route.
      // Accepted links count from both sides.
      return linkRows(
        me,
        links.filter((link) => link.from === me.user.id || (accepted && link.to === me.user.id)),
      )
    },

    'GET /friends/requests/incoming': ({ me }) =>
      linkRows(
        me,
        service.world.friendLinks.filter((link) => !link.accepted && link.to === me.user.id),
      ),

    'GET /friends/nicknames': ({ me }) => Object.fromEntries(me.nicknames),

    'POST /friends/request': ({ me, body }) => {
      const username = body.optionalText('username', 200)?.trim()
      if (!username) refuse(400, 'friends.errUsernameNeeded')
      const other = accountByUsername(service.world, username)
      if (!other || !canBeReached(other) || other.kind !== 'person') refuse(404, 'error.userNotFound')
      if (other === me) refuse(400, 'friends.errSelf')
      if (me.blocked.has(other.user.id)) refuse(400, 'friends.errUnblockFirst')
      const link = service.world.friendLinks.find((candidate) => joins(candidate, me, other))
      if (link?.accepted) refuse(400, 'friends.errAlready')
      if (link?.from === me.user.id) return { message: sentence('friends.requestAlreadySent') }
      // What is left here is a waiting request from the other person, so asking back makes the two
      // friends at once. Their privacy setting isn't consulted, as they asked first.
      if (link) {
        link.accepted = true
        return { message: sentence('friends.requestMutual') }
      }
      // A block by the other person and a closed privacy setting give the same error, so the asker
      // can't tell which it was.
      if (!mayAsk(service, me, other)) refuse(403, 'friends.errSendFailed')
      const request = { id: nextId(service.world), from: me.user.id, to: other.user.id, accepted: false }
      service.world.friendLinks.push(request)
      return { message: sentence('friends.requestSent') }
    },

    'POST /friends/:id/accept': ({ me, params }) => {
      requestFor(me, params.id('id')).accepted = true
    },

    'POST /friends/:id/reject': ({ me, params }) => {
      const refused = requestFor(me, params.id('id'))
      service.world.friendLinks = service.world.friendLinks.filter((link) => link !== refused)
    },
  }
}

function joins(link: FriendLink, one: Account, other: Account): boolean {
  // Direction doesn't matter: a link from 3 to 8 joins 8 and 3 as well.
  const ids = [link.from, link.to]
  return ids.includes(one.user.id) && ids.includes(other.user.id)
}

function mayAsk(service: Service, me: Account, other: Account): boolean {
  const { world } = service
  if (isBlockedBetween(world, me.user.id, other.user.id)) return false
  if (other.user.friendRequestPrivacy === 'everyone') return true
  if (other.user.friendRequestPrivacy === 'nobody') return false
  // Any setting other than everyone or nobody lands here: one shared friend is enough.
  return friendIds(world, me.user.id).some((id) => areFriends(world, id, other.user.id))
}
