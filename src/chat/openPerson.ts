import { router } from 'expo-router'
import { useCallback } from 'react'
import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { useOpenGates } from '@/ui/openGates'
import { toast } from '@/ui/toast/toast'
import { privateChatWith } from './privateChatRules'

/** The private chat with someone, which is started when there is none. */
async function chatWith(userId: number): Promise<number> {
  const { conversations, fetchConversations } = useChat.getState()
  const known = privateChatWith(conversations, userId)
  if (known) return known
  const { conversationId } = await api.startPrivateChat(userId)
  await fetchConversations()
  return conversationId
}

/** Someone's details stand in the private chat with them; "Message" leads on into it. */
export const openChatProfile = (chatId: number): void =>
  router.push({ pathname: '/chat-info/[id]', params: { id: String(chatId), openChat: '1' } })

export async function openPersonProfile(userId: number, stillHere: () => boolean): Promise<void> {
  try {
    const id = await chatWith(userId)
    if (stillHere()) openChatProfile(id)
  } catch (error) {
    if (stillHere()) toast(apiErrorText(error, t('info.loadFailed')))
  }
}

interface ChatToOpen {
  userId: number
  /** The title until the chat is in the list. */
  name: string
  /** Before its screen comes. */
  onOpen?: () => void
}

export async function openPrivateChat(
  { userId, name, onOpen }: ChatToOpen,
  stillHere: () => boolean,
): Promise<void> {
  try {
    const id = await chatWith(userId)
    if (!stillHere()) return
    onOpen?.()
    router.push({ pathname: '/chat/[id]', params: { id: String(id), name } })
  } catch (error) {
    if (stillHere()) toast(apiErrorText(error, t('chats.startFailed')))
  }
}

export function useOpenPerson(): (userId: number) => Promise<void> {
  const { run } = useOpenGates()
  return useCallback((userId) => run((stillHere) => openPersonProfile(userId, stillHere)), [run])
}

export function useOpenPrivateChat(): (userId: number, name: string) => void {
  const { run } = useOpenGates()
  return useCallback(
    (userId, name) => void run((stillHere) => openPrivateChat({ userId, name }, stillHere)),
    [run],
  )
}
