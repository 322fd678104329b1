import type { ServerToClientEvents } from '@/core/protocol'
import { t } from '@/i18n/text'
import { indexOfMessage } from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'
import { toast } from '@/ui/toast/toast'
import type { ChatCore } from './chatCore'
import { readReactions } from './chatRecords'
import type { ChatActions } from './chatState'
import { SEND_ACK_MS } from './outboxRules'

interface Tap {
  messageId: number
  emoji: string
  /** It gives the reaction, and does not take it back. */
  gives: boolean
  socketId?: string
}

/** The service turns a reaction over with each tap, and answers with all reactions of the message. */
export function createReactions({ env, get, changeMessage }: ChatCore) {
  /** Those without an answer: one more would take back what is not to be seen yet. */
  let taps: Tap[] = []

  const isMine = (reactions: Message['reactions'], emoji: string) =>
    !!reactions?.some((reaction) => reaction.emoji === emoji && reaction.userId === get().user?.id)

  const reactToMessage: ChatActions['reactToMessage'] = (conversationId, messageId, emoji) => {
    if (messageId <= 0) return
    const socketId = env.getSocket()?.id
    const isWaiting = (tap: Tap) =>
      tap.messageId === messageId && tap.emoji === emoji && tap.socketId === socketId
    if (taps.some(isWaiting)) return
    if (!env.emit('message:react', { messageId, conversationId, emoji })) {
      toast(t('chat.noConnection'))
      return
    }
    const list = get().messages[conversationId] ?? []
    const gives = !isMine(list[indexOfMessage(list, messageId)]?.reactions, emoji)
    const tap = { messageId, emoji, gives, socketId }
    taps.push(tap)
    env.after(SEND_ACK_MS, () => (taps = taps.filter((other) => other !== tap)))
  }

  const handlers: Pick<ServerToClientEvents, 'message:reactions'> = {
    'message:reactions'({ conversationId, messageId, reactions: told }) {
      const reactions = readReactions(told)
      taps = taps.filter((tap) => tap.messageId !== messageId || isMine(reactions, tap.emoji) !== tap.gives)
      changeMessage(conversationId, messageId, (message) => ({ ...message, reactions }))
    },
  }

  return { actions: { reactToMessage }, handlers }
}
