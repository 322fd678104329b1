import { router } from 'expo-router'
import { useCallback } from 'react'
import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { toast } from '@/ui/toast/toast'
import { useOpenGates } from './openGates'
import { privateChatWith } from './privateChatRules'

async function startChatWith(userId: number): Promise<number> {
  const { conversationId } = await api.startPrivateChat(userId)
  await useChat.getState().fetchConversations()
  return conversationId
}

/** Someone's details stand in the private chat with them, which is started when there is none. */
export async function openPersonProfile(userId: number, stillHere: () => boolean): Promise<void> {
  try {
    const known = privateChatWith(useChat.getState().conversations, userId)
    const id = known ?? (await startChatWith(userId))
    if (stillHere()) router.push({ pathname: '/chat-info/[id]', params: { id: String(id), openChat: '1' } })
  } catch (error) {
    if (stillHere()) toast(apiErrorText(error, t('info.loadFailed')))
  }
}

interface ChatToOpen {
  userId: number
  /** The title until the chat is in the list. */
  name: string
  /** The chat with them, where the user has one. */
  known?: number
}

export async function openPrivateChat(
  { userId, name, known }: ChatToOpen,
  stillHere: () => boolean,
): Promise<void> {
  try {
    const id = known ?? (await startChatWith(userId))
    if (stillHere()) router.push({ pathname: '/chat/[id]', params: { id: String(id), name } })
  } catch (error) {
    if (stillHere()) toast(apiErrorText(error, t('chats.startFailed')))
  }
}

export function useOpenPerson(): (userId: number) => Promise<void> {
  const { run } = useOpenGates()
  return useCallback((userId) => run((stillHere) => openPersonProfile(userId, stillHere)), [run])
}
