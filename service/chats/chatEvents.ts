import { LIMITS, type Message } from '@/core/protocol'
import { isBlockedBetween, nameOf, setStatus } from '../accounts/accounts'
import type { Fields } from '../base/fields'
import { badRequest, refuse } from '../base/refusal'
import type { Service } from '../base/service'
import type { Events } from '../base/sockets'
import type { Account, Chat, StoredMessage } from '../base/world'
import { announceMessage, chatOf, otherMember } from './chats'
import { mentionsIn, readDraft, type MentionScope } from './drafts'
import { emptyMessage, messageIn, sentBefore, storeMessage } from './messageStore'
import { messageView } from './messageViews'
import { readUpTo } from './reading'

const LONGEST_REACTION = 80

/** What devices do in private and group chats. */
export function chatEvents(service: Service): Events {
  return {
    'user:setStatus': ({ me, body }) => {
      setStatus(service, me, body.oneOf('status', ['online', 'busy', 'offline']))
    },

    'message:send': ({ me, body, socket }) => {
      const message = sendToChat(service, me, body, socket.id)
      const tempId = body.optionalText('tempId', 100) ?? ''
      service.live.send([socket.id], 'message:sent', { tempId, clientId: message.clientId, message })
      return { ok: true, message }
    },

    'message:edit': ({ me, body }) => {
      const { chat, message } = messageOf(service, me, body)
      const content = body.text('content')
      if (message.senderId === me.user.id && canEdit(message, content)) {
        message.content = content
        message.isEdited = true
        message.meta = withMentions(message, mentionsIn(content, scopeOf(service, chat)))
        tellText(service, chat, message, chat.members.keys())
      } else {
        // The app shows the edit already: it gets the text that stands.
        tellText(service, chat, message, [me.user.id])
      }
    },

    'message:delete': ({ me, body }) => {
      const { chat, message } = messageOf(service, me, body)
      if (message.senderId !== me.user.id) return
      if (message.isDeleted || message.type === 'system') return
      emptyMessage(message)
      const payload = { messageId: message.id, conversationId: chat.id }
      service.live.tell(chat.members.keys(), 'message:deleted', payload)
    },

    'message:react': ({ me, body }) => {
      const { chat, message } = messageOf(service, me, body)
      const emoji = body.text('emoji', LONGEST_REACTION)
      if (emoji === '' || message.isDeleted || message.type === 'system' || isShut(service, chat, me)) return
      toggleReaction(message, me.user.id, emoji)
      service.live.tell(chat.members.keys(), 'message:reactions', {
        messageId: message.id,
        conversationId: chat.id,
        reactions: message.reactions.map((reaction) => ({ emoji: reaction.emoji, user_id: reaction.userId })),
      })
    },

    'message:seen': ({ me, body }) => {
      const { chat, message } = messageOf(service, me, body)
      readUpTo(service, chat, me, message.id)
    },

    'message:played': ({ me, body }) => {
      const { chat, message } = messageOf(service, me, body)
      const userId = me.user.id
      if (!message.meta?.voice || message.senderId === userId || message.playedBy.includes(userId)) return
      message.playedBy.push(userId)
      const told = me.user.readReceipts ? [userId, message.senderId] : [userId]
      const payload = { conversationId: chat.id, messageId: message.id, userId }
      service.live.tell(told, 'message:played', payload)
    },

    'typing:start': ({ me, body }) => {
      const { id: userId, username } = me.user
      const { chat, others } = listeners(service, me, body)
      const payload = { conversationId: chat.id, userId, username, displayName: nameOf(me) }
      service.live.tell(others, 'typing:start', payload)
    },

    'typing:stop': ({ me, body }) => {
      const { chat, others } = listeners(service, me, body)
      service.live.tell(others, 'typing:stop', { conversationId: chat.id, userId: me.user.id })
    },
  }
}

/** Stores and announces a message, once for each client id. */
function sendToChat(service: Service, sender: Account, body: Fields, socketId?: string): Message {
  const { chat } = chatOf(service.world, body.id('conversationId'), sender.user.id)
  const earlier = sentBefore(service.world, sender.user.id, body.raw('clientId'))
  if (earlier?.conversationId === chat.id) return messageView(service, chat, earlier, sender.user.id)
  if (chat.kind === 'official') refuse(403, 'error.noAccess', { code: 'service_chat' })
  if (isShut(service, chat, sender)) refuse(403, 'chats.errCannotMessage', { code: 'blocked' })
  const draft = readDraft(sender, body, chat, scopeOf(service, chat))
  // Who answers has read what was said.
  readUpTo(service, chat, sender, chat.messages.at(-1)?.id ?? 0)
  const message = storeMessage(service, chat, draft)
  announceMessage(service, chat, message, socketId)
  return messageView(service, chat, message, sender.user.id)
}

function messageOf(service: Service, me: Account, body: Fields): { chat: Chat; message: StoredMessage } {
  const { chat, seat } = chatOf(service.world, body.id('conversationId'), me.user.id)
  const message = messageIn(chat, body.id('messageId'))
  if (!message || message.id <= (seat.clearedId ?? 0)) badRequest()
  return { chat, message }
}

/** Nobody writes where one has blocked the other. */
function isShut(service: Service, chat: Chat, me: Account): boolean {
  const other = chat.kind === 'private' ? otherMember(service.world, chat, me.user.id) : null
  return other !== null && isBlockedBetween(service.world, me.user.id, other.user.id)
}

function scopeOf(service: Service, chat: Chat): MentionScope {
  const people = [...chat.members.keys()].flatMap((id) => service.world.accounts.get(id) ?? [])
  return { people, roles: [], everyone: chat.kind === 'group' }
}

function canEdit(message: StoredMessage, content: string): boolean {
  if (message.isDeleted || message.type === 'system') return false
  return message.type !== 'text' || content.trim() !== ''
}

function withMentions(message: StoredMessage, found: ReturnType<typeof mentionsIn>): StoredMessage['meta'] {
  const { mentions: _old, ...rest } = message.meta ?? {}
  const meta = found.length > 0 ? { ...rest, mentions: found } : rest
  return Object.keys(meta).length > 0 ? meta : null
}

function tellText(service: Service, chat: Chat, message: StoredMessage, userIds: Iterable<number>): void {
  const { id: messageId, content } = message
  service.live.tell(userIds, 'message:edited', { messageId, conversationId: chat.id, content })
}

function toggleReaction(message: StoredMessage, userId: number, emoji: string): void {
  const others = message.reactions.filter((item) => item.userId !== userId || item.emoji !== emoji)
  const isNew = others.length === message.reactions.length
  const kinds = new Set(message.reactions.map((item) => item.emoji))
  if (isNew && !kinds.has(emoji) && kinds.size >= LIMITS.reactionKinds) return
  message.reactions = isNew ? [...others, { emoji, userId }] : others
}

function listeners(service: Service, me: Account, body: Fields): { chat: Chat; others: number[] } {
  const { chat } = chatOf(service.world, body.id('conversationId'), me.user.id)
  const others = isShut(service, chat, me) ? [] : [...chat.members.keys()].filter((id) => id !== me.user.id)
  return { chat, others }
}
