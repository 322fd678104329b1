import { api } from '@/core/service/api'
import { ApiError, isUnanswered } from '@/core/service/apiError'
import { emit, type SocketHandlers } from '@/core/service/socket'
import { SessionOver } from '@/core/session/sessionGuard'
import { takeTurns } from '@/core/session/takeTurns'
import { textOf } from '@/core/unknownValues'
import { codeKey, REACTION_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { indexOfMessage, withMessage } from '@/messaging/messages/messageListRules'
import { applyReactionEvent, toggleMine } from '@/messaging/messages/reactionRules'
import type { Message } from '@/messaging/messages/records'
import { toast } from '@/ui/toast/toast'
import type { ChannelHistory } from './channelHistory'
import { applyChannelEdit } from './channelNoteRules'
import type { ChannelReading } from './channelReading'
import { readChannelMessage } from './channelRecords'
import type { ChannelsCore } from './channelsCore'
import type { ChannelActions } from './channelsState'
import type { ChannelTyping } from './channelTyping'
import { withPinned } from './pinRules'

/** Opening and closing channels, and what happens to the messages in them. */
export function createMessages(
  core: ChannelsCore,
  reading: ChannelReading,
  history: ChannelHistory,
  typing: ChannelTyping,
) {
  const { get, set } = core

  const openChannel: ChannelActions['openChannel'] = (channelId, kind = 'text') => {
    const { activeChannelId } = get()
    if (activeChannelId && activeChannelId !== channelId) leave(activeChannelId)
    emit('channel:join', channelId)
    reading.setTextChannel(kind === 'text' ? channelId : null)
    set({ activeChannelId: channelId })
    if (kind === 'text') void history.loadLatest(channelId)
  }

  function leave(channelId: number): void {
    emit('channel:leave', channelId)
    history.loseTouch(channelId)
  }

  const closeChannel: ChannelActions['closeChannel'] = (channelId) => {
    if (get().activeChannelId !== channelId) return
    leave(channelId)
    reading.setTextChannel(null)
    set({ activeChannelId: null })
  }

  function newMessage(event: EventPayload<'channel:message:new'>): void {
    const message = readChannelMessage(event)
    const channelId = message?.channelId
    if (!message || !channelId) return
    typing.clearTyping(channelId, message.senderId)
    history.journalOf(channelId)?.arrived.set(message.id, message)
    const { historyLoaded, hasOlder } = get()
    if (!historyLoaded[channelId]) return
    core.setMessages(channelId, (list) => withMessage(list, message, hasOlder[channelId]))
    if (reading.isReading(channelId)) reading.actions.readChannel(channelId)
  }

  /** Changes the message wherever it is; it may have arrived while there is no list for it yet. */
  function change(channelId: number, messageId: number, to: (message: Message) => Message | null): void {
    const arrived = history.journalOf(channelId)?.arrived
    const message = arrived?.get(messageId)
    const next = message && to(message)
    if (next) arrived?.set(messageId, next)
    else arrived?.delete(messageId)
    core.changeMessage(channelId, messageId, to)
  }

  function reactionChanged(event: EventPayload<'channel:reaction'>): void {
    const myId = useChat.getState().user?.id
    change(event.channelId, event.messageId, (message) => {
      const reactionCounts = applyReactionEvent(message.reactionCounts, event, myId)
      return reactionCounts === message.reactionCounts ? message : { ...message, reactionCounts }
    })
  }

  /** Without an answer it may have been done; said twice, it still is. */
  const react: typeof api.channelReaction = (...reaction) =>
    api.channelReaction(...reaction).catch((failure: unknown) => {
      if (!isUnanswered(failure)) throw failure
      return api.channelReaction(...reaction)
    })

  /** Side by side a reaction and its end could reach the service in the wrong order. */
  const reactInTurn = takeTurns()

  /** Shows at once and is taken back when the service refuses. */
  const toggleReaction: ChannelActions['toggleReaction'] = async (channelId, messageId, emoji) => {
    const list = get().messages[channelId] ?? []
    const message = list[indexOfMessage(list, messageId)]
    if (!message || !emoji) return
    const on = !message.reactionCounts?.some(({ e, me }) => e === emoji && me)
    const toggle = (isOn: boolean) =>
      core.changeMessage(channelId, messageId, (held) => ({
        ...held,
        reactionCounts: toggleMine(held.reactionCounts, emoji, isOn),
      }))
    toggle(on)
    try {
      await reactInTurn(`${messageId} ${emoji}`, () => react(channelId, messageId, emoji, on))
    } catch (failure) {
      if (failure instanceof SessionOver) return
      toggle(!on)
      const code = failure instanceof ApiError ? failure.code : null
      toast(t(codeKey(REACTION_ERRORS, code, 'chat.reactFailed')), '⚠️')
    }
  }

  const markPinned: ChannelActions['markPinned'] = (channelId, messageId, pinned) =>
    change(channelId, messageId, (message) => withPinned(message, pinned))

  const handlers: SocketHandlers = {
    'channel:message:new': newMessage,
    'channel:message:edited'(event) {
      const edit = { ...event, content: textOf(event.content) }
      change(event.channelId, event.messageId, (message) => applyChannelEdit(message, edit))
    },
    'channel:message:deleted': ({ channelId, messageId }) => change(channelId, messageId, () => null),
    'channel:reaction': reactionChanged,
    // Somebody wrote in a channel that the user may see, open or not.
    'channel:activity'(event) {
      reading.countActivity(event)
      history.expectMessage(event.channelId, event.messageId)
    },
  }

  return { actions: { openChannel, closeChannel, toggleReaction, markPinned }, handlers }
}
