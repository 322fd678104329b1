import { router } from 'expo-router'
import { useMemo } from 'react'
import { useOpenGates } from '@/chat/openGates'
import { shownName } from '@/core/displayNames'
import type { Person } from '@/core/protocol'
import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation } from '@/messaging/messages/records'
import { toast } from '@/ui/toast/toast'

interface HomeDoors {
  openScreen: (route: '/friends' | '/contacts' | '/new-group') => void
  openChat: (conv: Conversation) => void
  /** `onStarted` runs once there is a chat with them. */
  startChat: (user: Person, onStarted: () => void) => void
}

/** The ways from the chats list to another screen, all behind one gate. */
export function useHomeDoors(): HomeDoors {
  const { mayOpen, run } = useOpenGates()

  return useMemo(() => {
    const push = (id: number, name: string) =>
      router.push({ pathname: '/chat/[id]', params: { id: String(id), name } })

    return {
      openScreen: (route) => {
        if (mayOpen()) router.push(route)
      },
      openChat: ({ id, isSaved, name }) => {
        if (!mayOpen()) return
        useChat.getState().loadAhead(id)
        push(id, isSaved ? t('chats.saved') : name)
      },
      startChat: (user, onStarted) =>
        void run(async (stillHere) => {
          try {
            const { conversationId } = await api.startPrivateChat(user.id)
            if (!stillHere()) return
            onStarted()
            await useChat.getState().fetchConversations()
            if (stillHere()) push(conversationId, shownName(user.id, user.displayName || user.username))
          } catch (error) {
            if (stillHere()) toast(apiErrorText(error, t('chats.startFailed')))
          }
        }),
    }
  }, [mayOpen, run])
}
