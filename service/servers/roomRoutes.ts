import { LIMITS, P, type Message, type SearchHit } from '@/core/protocol'
import { Fields } from '../base/fields'
import { Refusal, refuse, refuseCode } from '../base/refusal'
import type { Call, Routes } from '../base/routes'
import type { Service } from '../base/service'
import { readPage } from '../chats/chatRoutes'
import { newestFirst, pageOf } from '../chats/messageStore'
import { messageView, searchHits } from '../chats/messageViews'
import { roomOf } from './communities'
import { roomMessageOf, sendToRoom } from './roomMessages'
import { holds } from './serverRights'

const LONGEST_REACTION = 80

/** Channel history, search, reactions and pins. */
export function roomRoutes(service: Service): Routes {
  const setPin = ({ me, params }: Call, isPinned: boolean) => {
    const { room, rights, message } = roomMessageOf(service, me, params.id('id'), params.id('mid'))
    if (!holds(rights, P.MANAGE_MESSAGES)) refuseCode('missing_permission', {}, 403)
    const pins = room.messages.filter((other) => other.isPinned).length
    if (isPinned && !message.isPinned && pins >= LIMITS.pinsPerChannel) {
      refuse(400, 'pins.tooMany', { code: 'too_many' })
    }
    message.isPinned = isPinned
    const payload = { channelId: room.id, messageId: message.id, pinned: isPinned }
    service.live.tellRoom(room.id, 'channel:pin', payload)
  }

  const setReaction = ({ me, params }: Call, on: boolean) => {
    const { room, rights, message } = roomMessageOf(service, me, params.id('id'), params.id('mid'))
    const emoji = params.text('emoji', LONGEST_REACTION)
    const userId = me.user.id
    const kinds = new Set(message.reactions.map((reaction) => reaction.emoji))
    const others = message.reactions.filter((item) => item.emoji !== emoji || item.userId !== userId)
    const hadIt = others.length < message.reactions.length
    if (hadIt === on) return
    if (on && !holds(rights, P.ADD_REACTIONS)) {
      refuse(403, 'chat.reactNoPerm', { code: 'missing_permission' })
    }
    if (on && !kinds.has(emoji) && kinds.size >= LIMITS.reactionKinds) {
      refuse(400, 'chat.reactTooMany', { code: 'too_many' })
    }
    message.reactions = on ? [...others, { emoji, userId }] : others
    const n = message.reactions.filter((reaction) => reaction.emoji === emoji).length
    const payload = { channelId: room.id, messageId: message.id, e: emoji, n, userId, on }
    service.live.tellRoom(room.id, 'channel:reaction', payload)
  }

  return {
    'GET /channels/:id/messages': ({ me, params, query }): Message[] => {
      const { room } = roomOf(service, params.id('id'), me.user.id)
      const shown = room.messages.filter(({ isDeleted }) => !isDeleted)
      const page = pageOf(shown, { ...readPage(query), above: 0 })
      return page.map((message) => messageView(service, room, message, me.user.id))
    },

    'POST /channels/:id/messages': ({ me, params, body }): Message => {
      const draft = new Fields({ ...body.all(), channelId: params.id('id') })
      try {
        return sendToRoom(service, me, draft)
      } catch (error) {
        throw error instanceof Refusal ? restRefusal(error) : error
      }
    },

    'GET /channels/:id/messages/search': ({ me, params, query }): SearchHit[] => {
      const { room } = roomOf(service, params.id('id'), me.user.id)
      return searchHits(service, newestFirst(room.messages, 0), query.text('q', 200))
    },

    'PUT /channels/:id/messages/:mid/reactions/:emoji': (call) => setReaction(call, true),
    'DELETE /channels/:id/messages/:mid/reactions/:emoji': (call) => setReaction(call, false),

    'GET /channels/:id/pins': ({ me, params }): Message[] => {
      const { room } = roomOf(service, params.id('id'), me.user.id)
      return room.messages
        .filter((message) => message.isPinned)
        .map((message) => messageView(service, room, message, me.user.id))
    },

    'PUT /channels/:id/pins/:mid': (call) => setPin(call, true),
    'DELETE /channels/:id/pins/:mid': (call) => setPin(call, false),
  }
}

/** REST has its own words for the refusals of a channel message. */
function restRefusal({ status, body: { code, ...body } }: Refusal): Refusal {
  return new Refusal(status, code === 'forbidden' ? { ...body, code: 'missing_permission' } : body)
}
