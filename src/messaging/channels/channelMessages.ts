import { api } from '@/core/api'
import { ApiError } from '@/core/apiError'
import { sessionGuard } from '@/core/sessionGuard'
import { emit } from '@/core/socket'
import { t, type TextKey } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { EventPayload } from '@/messaging/eventPayload'
import { indexOfMessage, withMessage } from '@/messaging/messages/messageListRules'
import { applyReactionEvent, toggleMine } from '@/messaging/messages/reactionRules'
import type { Message } from '@/messaging/messages/records'
import { toast } from '@/ui/toast'
import { expectMessage, journalOf, loadLatest, loseTouch } from './channelHistory'
import { applyChannelEdit } from './channelNoteRules'
import { countActivity, isReading, readChannel, setTextChannel } from './channelReading'
import { readChannelMessage } from './channelRecords'
import { changeMessage, channelsData, setMessages } from './channelsData'
import { confirmMine } from './channelSending'
import { onTypingStop } from './channelTyping'

const { getState: get, setState: set } = channelsData

export function openChannel(channelId: number, kind: 'text' | 'voice' = 'text'): void {
  const { activeChannelId } = get()
  if (activeChannelId && activeChannelId !== channelId) leave(activeChannelId)
  emit('channel:join', channelId)
  setTextChannel(kind === 'text' ? channelId : null)
  set({ activeChannelId: channelId })
  if (kind === 'text') void loadLatest(channelId)
}

function leave(channelId: number): void {
  emit('channel:leave', channelId)
  loseTouch(channelId)
}

export function closeChannel(channelId: number): void {
  if (get().activeChannelId !== channelId) return
  leave(channelId)
  setTextChannel(null)
  set({ activeChannelId: null })
}

export function onMessage(event: EventPayload<'channel:message:new'>): void {
  const message = readChannelMessage(event)
  const channelId = message?.channelId
  if (!message || !channelId) return
  onTypingStop({ channelId, userId: message.senderId })
  journalOf(channelId)?.arrived.set(message.id, message)
  const { historyLoaded, hasOlder } = get()
  if (!historyLoaded[channelId]) return
  setMessages(channelId, (list) => withMessage(list, message, hasOlder[channelId]))
  if (isReading(channelId)) readChannel(channelId)
}

/** Somebody wrote in a channel that the user may see, open or not. */
export function onActivity(event: EventPayload<'channel:activity'>): void {
  countActivity(event)
  expectMessage(event.channelId, event.messageId)
}

export function onSent({ tempId, message }: EventPayload<'channel:message:sent'>): void {
  const stored = readChannelMessage(message)
  if (stored) confirmMine(tempId, stored)
}

/** Changes the message wherever it is; it may have arrived while there is no list for it yet. */
function change(channelId: number, messageId: number, to: (message: Message) => Message | null): void {
  const arrived = journalOf(channelId)?.arrived
  const message = arrived?.get(messageId)
  const next = message && to(message)
  if (next) arrived?.set(messageId, next)
  else arrived?.delete(messageId)
  changeMessage(channelId, messageId, to)
}

export const onEdited = (event: EventPayload<'channel:message:edited'>): void =>
  change(event.channelId, event.messageId, (message) => applyChannelEdit(message, event))

export const onDeleted = (event: EventPayload<'channel:message:deleted'>): void =>
  change(event.channelId, event.messageId, () => null)

export function onReaction(event: EventPayload<'channel:reaction'>): void {
  const myId = useChat.getState().user?.id
  change(event.channelId, event.messageId, (message) => {
    const reactionCounts = applyReactionEvent(message.reactionCounts, event, myId)
    return reactionCounts === message.reactionCounts ? message : { ...message, reactionCounts }
  })
}

const REACTION_REFUSALS = new Map<string | null, TextKey>([
  ['rate', 'chat.reactSlow'],
  ['too_many', 'chat.reactTooMany'],
  ['missing_permission', 'chat.reactNoPerm'],
])

/** Shows at once and is taken back when the service refuses. */
export async function toggleReaction(channelId: number, messageId: number, emoji: string): Promise<void> {
  const list = get().messages[channelId] ?? []
  const message = list[indexOfMessage(list, messageId)]
  if (!message || !emoji) return
  const on = !message.reactionCounts?.some(({ e, me }) => e === emoji && me)
  const toggle = (isOn: boolean) =>
    changeMessage(channelId, messageId, (held) => ({
      ...held,
      reactionCounts: toggleMine(held.reactionCounts, emoji, isOn),
    }))
  const isCurrent = sessionGuard()
  toggle(on)
  try {
    await api.channelReaction(channelId, messageId, emoji, on)
  } catch (failure) {
    if (!isCurrent()) return
    toggle(!on)
    const code = failure instanceof ApiError ? failure.code : null
    toast(t(REACTION_REFUSALS.get(code) ?? 'chat.reactFailed'), '⚠️')
  }
}
