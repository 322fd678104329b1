import type { ServerToClientEvents } from '@/core/protocol'
import { isRecord } from '@/core/unknownValues'

type Kind = 'number' | 'string' | 'boolean' | 'list' | 'record'
interface Form {
  [field: string]: Kind | Form
}

const CONVERSATION: Form = { conversationId: 'number' }
const CHANNEL: Form = { channelId: 'number' }
const SERVER: Form = { serverId: 'number' }
const USER: Form = { userId: 'number' }
const MESSAGE: Form = {
  id: 'number',
  senderId: 'number',
  type: 'string',
  content: 'string',
  createdAt: 'string',
}
const ID_OF_MESSAGE: Form = { messageId: 'number' }
const VOICE: Form = { ...CHANNEL, participants: 'list' }
const FRAME: Form = { senderId: 'number' }

/** What the handlers rely on; null for an event that may carry anything, or nothing. */
const FORMS: Record<keyof ServerToClientEvents, Form | null> = {
  'session:revoked': null,
  'account:banned': null,
  'voice:config': {},
  'account:username': { username: 'string' },
  'user:statusSelf': { status: 'string' },
  'message:new': { ...CONVERSATION, ...MESSAGE },
  'message:sent': { message: { ...CONVERSATION, ...MESSAGE } },
  'message:edited': { ...CONVERSATION, ...ID_OF_MESSAGE, content: 'string' },
  'message:deleted': { ...CONVERSATION, ...ID_OF_MESSAGE },
  'message:reactions': { ...CONVERSATION, ...ID_OF_MESSAGE, reactions: 'list' },
  'message:seen': { ...CONVERSATION, ...ID_OF_MESSAGE, ...USER },
  'message:played': { ...CONVERSATION, ...ID_OF_MESSAGE, ...USER },
  'conversation:read': CONVERSATION,
  'typing:start': { ...CONVERSATION, ...USER },
  'typing:stop': { ...CONVERSATION, ...USER },
  'user:status': { ...USER, isOnline: 'boolean' },
  'mute:changed': { kind: 'string', id: 'number' },
  'chat:cleared': { ...CONVERSATION, clearedId: 'number' },
  'conversation:deleted': CONVERSATION,
  'group:updated': CONVERSATION,
  'group:youWereRemoved': CONVERSATION,
  'group:memberAdded': null,
  'group:memberRemoved': null,
  'server:changed': SERVER,
  'server:removed': SERVER,
  'server:read': SERVER,
  'server:timeout': SERVER,
  'server:voice:mod': {},
  'channel:message:new': { ...CHANNEL, ...MESSAGE },
  'channel:message:sent': { message: { ...CHANNEL, ...MESSAGE } },
  'channel:message:edited': { ...CHANNEL, ...ID_OF_MESSAGE },
  'channel:message:deleted': { ...CHANNEL, ...ID_OF_MESSAGE },
  'channel:reaction': { ...CHANNEL, ...ID_OF_MESSAGE, ...USER, e: 'string', n: 'number' },
  'channel:pin': { ...CHANNEL, ...ID_OF_MESSAGE },
  'channel:typing:start': { ...CHANNEL, ...USER },
  'channel:typing:stop': { ...CHANNEL, ...USER },
  'channel:activity': { ...CHANNEL, ...SERVER, ...ID_OF_MESSAGE },
  'mention:new': { ...CHANNEL, ...SERVER, ...ID_OF_MESSAGE },
  'channel:read': { ...CHANNEL, ...SERVER },
  'channel:voice:state': VOICE,
  'channel:call:participants': VOICE,
  'channel:voice:serverState': { ...SERVER, states: 'list' },
  'bot:autocomplete': { choices: 'list' },
  'bot:ephemeral': CHANNEL,
  'bot:ephemeral:gone': CHANNEL,
  'bot:commands': SERVER,
  'contact:joined': {},
  'contacts:changed': null,
  'nickname:changed': USER,
  'badges:changed': { ...USER, badges: 'list' },
  'badges:defs': {},
  'shop:worn': USER,
  'call:incoming': { ...CONVERSATION, callerId: 'number' },
  'call:accepted': CONVERSATION,
  'call:rejected': CONVERSATION,
  'call:invites': { ...CONVERSATION, invites: 'list' },
  'call:cancelled': CONVERSATION,
  'call:ended': CONVERSATION,
  'call:state': { scope: 'string', participants: 'list', invites: 'list' },
  'call:pong': {},
  'channel:call:user_left': { ...CHANNEL, ...USER },
  'channel:call:refused': CHANNEL,
  'channel:call:moved': { fromChannelId: 'number', toChannelId: 'number' },
  'voice:node': { scope: 'string', id: 'number' },
  'call:audio': FRAME,
  'channel:call:audio': FRAME,
  'call:audio-sb': FRAME,
  'channel:call:audio-sb': FRAME,
  'meet:audio': FRAME,
  'call:video-frame': FRAME,
  'channel:call:video-frame': FRAME,
  'call:video-off': FRAME,
  'channel:call:video-off': FRAME,
  'call:poked': { from: 'record' },
}

function hasForm(value: unknown, form: Form): boolean {
  if (!isRecord(value)) return false
  return Object.entries(form).every(([field, kind]) => {
    const part = value[field]
    if (typeof kind === 'object') return hasForm(part, kind)
    if (kind === 'list') return Array.isArray(part)
    return kind === 'record' ? isRecord(part) : typeof part === kind
  })
}

/** false for a payload that would break the handlers of its event. */
export function isValidEvent(event: string, payload: unknown): boolean {
  const form = Object.hasOwn(FORMS, event) ? FORMS[event as keyof ServerToClientEvents] : null
  return !form || hasForm(payload, form)
}
