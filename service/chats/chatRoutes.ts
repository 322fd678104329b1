import type { ChatInfo, Conversation, Message, Mute, SearchHit } from '@/core/protocol'
import { areFriends, canBeReached, isBlockedBetween, personOf, shownPresence } from '../accounts/accounts'
import { MINUTE, type Clock } from '../base/clock'
import type { Fields } from '../base/fields'
import { refuse } from '../base/refusal'
import type { Routes } from '../base/routes'
import type { Service } from '../base/service'
import type { Account, Chat } from '../base/world'
import { chatOf, conversationOf, newChat, privateChatBetween } from './chats'
import { newestFirst, pageOf } from './messageStore'
import { messageView, searchHits } from './messageViews'
import { readUpTo } from './reading'

const LONGEST_PAGE = 100

/** The chats list, history, search, mutes and clears. */
export function chatRoutes(service: Service): Routes {
  return {
    'GET /chats': ({ me }): Conversation[] =>
      [...service.world.chats.values()]
        .filter((chat) => chat.members.has(me.user.id))
        .map((chat) => conversationOf(service, chat, me.user.id)),

    'GET /chats/:id/messages': ({ me, params, query }): Message[] => {
      const { chat, seat } = chatOf(service.world, params.id('id'), me.user.id)
      const page = pageOf(chat.messages, { ...readPage(query), above: seat.clearedId ?? 0 })
      const newest = page.at(-1)
      if (newest && query.raw('peek') !== '1') readUpTo(service, chat, me, newest.id)
      return page.map((message) => messageView(service, chat, message, me.user.id))
    },

    'GET /chats/:id/messages/search': ({ me, params, query }): SearchHit[] => {
      const { chat, seat } = chatOf(service.world, params.id('id'), me.user.id)
      return searchHits(service, newestFirst(chat.messages, seat.clearedId ?? 0), query.text('q', 200))
    },

    'GET /chats/:id/info': ({ me, params }): ChatInfo => {
      const { chat } = chatOf(service.world, params.id('id'), me.user.id)
      const { name, avatar, type, description } = conversationOf(service, chat, me.user.id)
      return { type, name, avatar, description, members: membersOf(service, chat) }
    },

    'POST /chats/private': ({ me, body }) => {
      const other = service.world.accounts.get(body.id('userId'))
      if (!other || !canBeReached(other) || other.kind !== 'person') refuse(404, 'error.userNotFound')
      if (other === me) return { conversationId: savedChatOf(service, me).id }
      const existing = privateChatBetween(service.world, me.user.id, other.user.id)
      if (existing) return { conversationId: existing.id }
      if (!mayWriteTo(service, me, other)) refuse(403, 'chats.errCannotMessage')
      return { conversationId: newChat(service, 'private', [me.user.id, other.user.id]).id }
    },

    'DELETE /chats/:id': ({ me, params }) => {
      const { chat } = chatOf(service.world, params.id('id'), me.user.id)
      if (chat.kind === 'group' && chat.ownerId !== me.user.id) refuse(403, 'group.errOwnerDeletes')
      if (chat.kind === 'saved' || chat.kind === 'official') refuse(403, 'error.noAccess')
      service.world.chats.delete(chat.id)
      service.live.tell(chat.members.keys(), 'conversation:deleted', { conversationId: chat.id })
    },

    'PUT /chats/:id/mute': ({ me, params, body }): { mutedUntil: Mute } => {
      const { chat, seat } = chatOf(service.world, params.id('id'), me.user.id)
      seat.mutedUntil = readMute(body, service.clock)
      const { mutedUntil } = seat
      service.live.tell([me.user.id], 'mute:changed', { kind: 'conv', id: chat.id, mutedUntil })
      return { mutedUntil }
    },

    'POST /chats/:id/clear': ({ me, params, body }) => {
      const { chat, seat } = chatOf(service.world, params.id('id'), me.user.id)
      const forEveryone = body.raw('forEveryone') === true && mayClearForAll(chat, me)
      const clearedId = chat.messages.at(-1)?.id ?? 0
      for (const place of forEveryone ? chat.members.values() : [seat]) {
        place.clearedId = clearedId
        place.manualUnread = false
      }
      const told = forEveryone ? chat.members.keys() : [me.user.id]
      service.live.tell(told, 'chat:cleared', { conversationId: chat.id, clearedId })
      return { clearedId, forEveryone }
    },
  }
}

export function savedChatOf(service: Service, account: Account): Chat {
  for (const chat of service.world.chats.values()) {
    if (chat.kind === 'saved' && chat.members.has(account.user.id)) return chat
  }
  return newChat(service, 'saved', [account.user.id])
}

export function readPage(query: Fields): { limit: number; before: number | null; after: number | null } {
  return {
    limit: Math.min(query.optionalId('limit') ?? 50, LONGEST_PAGE),
    before: query.optionalId('before'),
    after: query.optionalId('after'),
  }
}

/** `{muted: false}`, or `{minutes}`; without minutes for ever. */
export function readMute(body: Fields, clock: Clock): Mute {
  if (body.raw('muted') === false) return null
  const minutes = body.optionalId('minutes')
  return minutes === null ? 'forever' : clock.time(minutes * MINUTE)
}

function mayWriteTo(service: Service, me: Account, other: Account): boolean {
  if (isBlockedBetween(service.world, me.user.id, other.user.id)) return false
  return other.user.dmPrivacy === 'everyone' || areFriends(service.world, me.user.id, other.user.id)
}

function mayClearForAll(chat: Chat, me: Account): boolean {
  return chat.kind === 'private' || (chat.kind === 'group' && chat.ownerId === me.user.id)
}

function membersOf(service: Service, chat: Chat): ChatInfo['members'] {
  return [...chat.members.keys()].flatMap((userId) => {
    const account = service.world.accounts.get(userId)
    if (!account) return []
    const { status } = shownPresence(service, account)
    const role = chat.ownerId === userId ? 'owner' : chat.admins.has(userId) ? 'admin' : 'member'
    return [
      { ...personOf(service, account), status, bio: account.user.bio, role, isBot: account.kind === 'bot' },
    ]
  })
}
