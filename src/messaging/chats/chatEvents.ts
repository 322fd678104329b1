import { keepSame, mapChanged } from '@/core/keepSame'
import type { ServerToClientEvents } from '@/core/protocol'
import { sessionGuard } from '@/core/session/sessionGuard'
import { textOrNull } from '@/core/unknownValues'
import type { EventPayload } from '@/messaging/eventPayload'
import { mentionsMe } from '@/messaging/messages/mentionRules'
import { indexOfMessage, newestShown, withMessage } from '@/messaging/messages/messageListRules'
import { quoteAfterClear } from '@/messaging/messages/quoteRules'
import { withEntry } from '@/messaging/messages/recordById'
import type { Message } from '@/messaging/messages/records'
import { playedEventApplies, playedMarks } from '@/messaging/messages/voiceWave'
import { createTypists } from '@/messaging/typists'
import { ignore, rowOf, type ChatCore } from './chatCore'
import type { ChatList } from './chatList'
import { readMessage } from './chatRecords'
import { offlineSeenAt, rowAfterDeletion, rowAfterEdit, rowAfterMessage, withLastSeen } from './chatRowRules'
import type { ChatSending } from './chatSending'
import { withGroupAbout } from './groupAboutRules'
import { tombstone } from './ownChanges'

const TYPING_MS = 6000

type Handled =
  | `message:${'new' | 'sent' | 'edited' | 'deleted' | 'seen' | 'played'}`
  | 'conversation:read'
  | 'mute:changed'
  | 'chat:cleared'
  | 'conversation:deleted'
  | `group:${'youWereRemoved' | 'updated' | 'memberAdded' | 'memberRemoved'}`
  | `typing:${'start' | 'stop'}`
  | 'user:status'

export function createEvents(core: ChatCore, sending: ChatSending, chats: ChatList) {
  const { env, get, set } = core
  const typists = createTypists({
    myId: () => get().user?.id,
    typing: () => get().typing,
    setTyping: (typing) => set({ typing }),
    lapseMs: TYPING_MS,
    after: env.after,
  })

  const isCleared = (id: number, messageId: number) => messageId <= (get().cleared[id] ?? 0)

  function newMessage(event: unknown): void {
    const message = readMessage(event)
    const id = message?.conversationId
    if (!message || !id || isCleared(id, message.id)) return
    if (rowOf(get().conversations, id)) {
      takeIn(id, message)
      return
    }
    const isCurrent = sessionGuard()
    const takeInLater = () => {
      if (isCurrent() && rowOf(get().conversations, id)) takeIn(id, message)
    }
    chats.refetchList().then(takeInLater, ignore)
  }

  function takeIn(id: number, message: Message): void {
    const { messages, hasOlder, cleared, user } = get()
    const list = messages[id] ?? []
    // A page may have brought it already.
    const held = list[indexOfMessage(list, message.id)]
    if (held?.isDeleted || isCleared(id, message.id)) return

    const { seenUpTo } = core.progressOf(id)
    const isReading = core.isReading(id)
    const arrival = {
      isMine: message.senderId === user?.id,
      isRead: isReading || message.id <= seenUpTo,
      mentionsMe: mentionsMe(message.meta, user?.id),
    }
    const shown = core.asSeen(quoteAfterClear(message, cleared[id]))
    set({
      messages: held ? messages : core.messagesWith(id, withMessage(list, shown, hasOlder[id])),
      conversations: core.rowsAfter(id, (row) => rowAfterMessage(row, message, arrival)),
      typing: typists.without(id, message.senderId),
    })
    if (!isReading || arrival.isMine || message.id <= seenUpTo) return
    core.outbox.markRead(id, message.id)
    core.tellSeen(id, message.id)
  }

  function messageEdited(event: EventPayload<'message:edited'>): void {
    const { conversationId: id, messageId, content } = event
    if (isCleared(id, messageId)) return
    const asked = core.ownChanges.settle(messageId, content)
    // A refused edit comes back with the text that stands.
    const isEdited = asked?.before[0] === content ? asked.wasEdited : true
    core.changeMessage(id, messageId, (message) =>
      message.isDeleted ? message : core.ownChanges.asLeft({ ...message, content, isEdited }),
    )
    const list = get().messages[id] ?? []
    const message = list[indexOfMessage(list, messageId)]
    if (!message?.isDeleted) {
      set({ conversations: core.rowsAfter(id, (row) => rowAfterEdit(row, event)) })
    }
  }

  function messageDeleted({ conversationId: id, messageId }: EventPayload<'message:deleted'>): void {
    if (isCleared(id, messageId)) return
    core.ownChanges.settle(messageId, null)
    const list = get().messages[id] ?? []
    const message = list[indexOfMessage(list, messageId)]
    core.changeMessages(id, (held) => withoutDeleted(held, messageId))

    const deletion = {
      messageId,
      isMine: message !== undefined && message.senderId === get().user?.id,
      newest: core.isWhole(id) ? newestShown(get().messages[id]) : undefined,
    }
    set({ conversations: core.rowsAfter(id, (row) => rowAfterDeletion(row, deletion)) })
  }

  function messageSeen({ conversationId: id, messageId, userId }: EventPayload<'message:seen'>): void {
    const { user, messages } = get()
    const progress = core.progressOf(id)
    if (userId === user?.id) {
      progress.seenUpTo = Math.max(progress.seenUpTo, messageId)
      // Telling it again could take a mark that was made since.
      core.outbox.readIsKnown(id, messageId)
      core.markRead(id, messageId)
      return
    }
    const before = progress.readByOthers
    if (messageId <= before) return
    progress.readByOthers = messageId
    const list = messages[id]
    if (list) set({ messages: core.messagesWith(id, seenSince(list, before, core.asSeen)) })
  }

  function messagePlayed(event: EventPayload<'message:played'>): void {
    const { user } = get()
    if (!user || !playedEventApplies(event, user)) return
    const byMe = event.userId === user.id
    core.changeMessage(event.conversationId, event.messageId, (message) =>
      !message.listened && playedMarks(message, byMe, user.id) ? { ...message, listened: true } : message,
    )
  }

  function groupUpdated(event: EventPayload<'group:updated'>): void {
    const { conversationId, name, avatar, description } = event
    const change = {
      ...(typeof name === 'string' && { name }),
      ...(avatar !== undefined && { avatar: textOrNull(avatar) }),
    }
    set({
      conversations: core.changedRow(conversationId, (row) =>
        row.type === 'group' ? keepSame(row, withGroupAbout({ ...row, ...change }, description)) : row,
      ),
    })
  }

  function userStatus({ userId, isOnline, status, lastSeen }: EventPayload<'user:status'>): void {
    const { conversations, lastSeenAt } = get()
    const wasOnline = conversations.some((row) => row.otherUser?.id === userId && row.otherUser.isOnline)
    const learned = offlineSeenAt(isOnline, lastSeen, wasOnline, env.now())
    const seenAt = learned ? { [userId]: learned } : {}
    set({
      conversations: core.changedRows((rows) => {
        const present = mapChanged(rows, (row) => {
          const other = row.otherUser
          if (other?.id !== userId || (other.isOnline === isOnline && other.status === status)) return row
          return { ...row, otherUser: { ...other, isOnline, status } }
        })
        return learned ? withLastSeen(present, seenAt) : present
      }),
      lastSeenAt: learned ? withEntry(lastSeenAt, userId, learned) : lastSeenAt,
    })
  }

  const handlers: Pick<ServerToClientEvents, Handled> = {
    'message:new': newMessage,
    'message:sent': ({ tempId, clientId, message }) => sending.settleSent(tempId, clientId, message),
    'message:edited': messageEdited,
    'message:deleted': messageDeleted,
    'message:seen': messageSeen,
    'message:played': messagePlayed,
    'conversation:read'({ conversationId }) {
      core.outbox.readIsKnown(conversationId)
      core.markRead(conversationId)
    },
    'mute:changed': ({ kind, id, mutedUntil }) => {
      if (kind === 'conv') chats.applyChatMute(id, mutedUntil ?? null)
    },
    'chat:cleared': ({ conversationId, clearedId }) => {
      if (Number.isSafeInteger(conversationId) && conversationId > 0 && clearedId >= 0) {
        chats.applyCleared(conversationId, clearedId)
      }
    },
    'conversation:deleted': ({ conversationId }) => chats.dropConversation(conversationId, 'deleted'),
    'group:youWereRemoved': ({ conversationId, reason }) =>
      chats.dropConversation(conversationId, reason === 'banned' || reason === 'left' ? reason : 'removed'),
    'group:updated': groupUpdated,
    'group:memberAdded': () => void chats.refetchList().catch(ignore),
    'group:memberRemoved': () => void chats.refetchList().catch(ignore),
    'typing:start': (event) => typists.start(event.conversationId, event),
    'typing:stop': ({ conversationId, userId }) => typists.stop(conversationId, userId),
    'user:status': userStatus,
  }

  return { handlers, forget: typists.forget }
}

function withoutDeleted(message: Message, deletedId: number): Message {
  if (message.id === deletedId) return message.isDeleted ? message : tombstone(message)
  const quote = message.replyPreview
  if (quote?.id !== deletedId || (quote.isDeleted && !quote.content)) return message
  return { ...message, replyPreview: { ...quote, isDeleted: true, content: '' } }
}

/** Messages up to `before` have been looked at already; a long history is not searched again. */
function seenSince(list: Message[], before: number, asSeen: (message: Message) => Message): Message[] {
  const start = list.findLastIndex((message) => message.id > 0 && message.id <= before) + 1
  const since = list.slice(start)
  const next = mapChanged(since, (message) => (message.id > 0 ? asSeen(message) : message))
  return next === since ? list : [...list.slice(0, start), ...next]
}
