import { useCallback } from 'react'
import { useOpenGates } from '@/chat/openGates'
import { openPrivateChat } from '@/chat/openPerson'
import { privateChatWith } from '@/chat/privateChatRules'
import { useChat } from '@/messaging/chats/chatStore'

/** Opens the private chat with a contact, which may be there already. */
export function useChatOpening(): (userId: number, name: string) => void {
  const { run } = useOpenGates()
  return useCallback(
    (userId, name) => {
      const known = privateChatWith(useChat.getState().conversations, userId)
      void run((stillHere) => openPrivateChat({ userId, name, known }, stillHere))
    },
    [run],
  )
}
