import { isMissingRoute } from '@/core/service/apiError'
import { t } from '@/i18n/text'
import { answerOrder } from '@/messaging/answerOrder'
import { gifForwardOf } from '@/messaging/messages/gifRules'
import { indexOfMessage, newestId } from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'
import { voicePayloadOf } from '@/messaging/messages/voiceWave'
import { tellFailure } from '@/ui/toast/tellFailure'
import { toast } from '@/ui/toast/toast'
import type { ChatCore } from './chatCore'
import type { ChatList } from './chatList'
import type { ChatActions } from './chatState'

type MessageAction =
  | 'editMessage'
  | 'deleteMessage'
  | 'forwardMessage'
  | 'markVoicePlayed'
  | 'setTyping'
  | 'muteConversation'
  | 'deleteConversation'
  | 'leaveGroup'
  | 'clearHistory'

export function createActions(core: ChatCore, chats: ChatList): Pick<ChatActions, MessageAction> {
  const { env, get } = core

  function heldMessage(id: number, messageId: number): Message | undefined {
    const list = get().messages[id]
    return list?.[indexOfMessage(list, messageId)]
  }

  /** Shows at once. null deletes the message; false when there is no connection. */
  function changeText(conversationId: number, messageId: number, content: string | null): boolean {
    const held = heldMessage(conversationId, messageId)
    if (!get().socketConnected || !core.ownChanges.make(conversationId, messageId, content, held)) {
      toast(t('chat.noConnection'))
      return false
    }
    core.changeMessage(conversationId, messageId, core.ownChanges.asLeft)
    return true
  }

  const editMessage: ChatActions['editMessage'] = (conversationId, messageId, text) => {
    const content = text.trim()
    return content !== '' && messageId > 0 && changeText(conversationId, messageId, content)
  }

  const deleteMessage: ChatActions['deleteMessage'] = (conversationId, messageId) => {
    if (messageId <= 0) {
      const bubble = get().messages[conversationId]?.findLast(({ id }) => id === messageId)
      if (bubble?.tempId) get().discardMessage(conversationId, bubble.tempId)
      return
    }
    changeText(conversationId, messageId, null)
  }

  const forwardMessage: ChatActions['forwardMessage'] = (message, conversationIds) => {
    const { content, type, fileUrl, fileName, fileSize, albumId } = message
    const voice = voicePayloadOf(message.meta)
    for (const id of conversationIds) {
      get().sendMessage(id, {
        content,
        type,
        fileUrl,
        fileName,
        fileSize,
        albumId,
        forwardedFromName: message.forwardedFromName || message.senderName,
        voice: voice && { duration: 0, ...voice },
        ...gifForwardOf(message),
      })
    }
  }

  const markVoicePlayed: ChatActions['markVoicePlayed'] = (conversationId, messageId) => {
    const { user } = get()
    const message = heldMessage(conversationId, messageId)
    if (!user || !message || message.senderId === user.id || message.listened) return
    core.changeMessage(conversationId, messageId, (held) => ({ ...held, listened: true }))
    env.emit('message:played', { conversationId, messageId })
  }

  const setTyping: ChatActions['setTyping'] = (conversationId, typing) => {
    env.emit(typing ? 'typing:start' : 'typing:stop', { conversationId })
  }

  const muteOrder = answerOrder<number>()

  const muteConversation: ChatActions['muteConversation'] = async (id, minutes) => {
    const isNewest = muteOrder(id)
    const reply = await env.api.muteChat(id, minutes === 0 ? { muted: false } : { minutes })
    if (isNewest()) chats.applyChatMute(id, reply.mutedUntil ?? null)
  }

  async function leave(id: number, request: Promise<void>): Promise<void> {
    await request
    chats.dropConversation(id, 'left')
  }

  const clearHistory: ChatActions['clearHistory'] = async (id, options) => {
    const forEveryone = options?.forEveryone === true
    try {
      const reply = await env.api.clearChat(id, forEveryone)
      const mark = reply.clearedId ?? NaN
      chats.applyCleared(id, mark >= 0 ? mark : newestId(get().messages[id]))
      if (forEveryone && reply.forEveryone !== true) toast(t('chats.clearOnlyMine'), '🧹')
      else toast(t(forEveryone ? 'chats.clearedAll' : 'chats.cleared'), '🧹')
      return true
    } catch (error) {
      if (isMissingRoute(error)) toast(t('chats.clearNeedsServer'))
      else tellFailure(error, t('chats.clearFailed'))
      return false
    }
  }

  return {
    editMessage,
    deleteMessage,
    forwardMessage,
    markVoicePlayed,
    setTyping,
    muteConversation,
    deleteConversation: (id) => leave(id, env.api.deleteChat(id)),
    leaveGroup: (id) => leave(id, env.api.leaveChat(id)),
    clearHistory,
  }
}
