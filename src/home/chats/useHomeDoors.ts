import { router } from 'expo-router'
import { useMemo } from 'react'
import { openPrivateChat } from '@/chat/openPerson'
import { shownName } from '@/core/displayNames'
import type { Person } from '@/core/protocol'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation } from '@/messaging/messages/records'
import { useOpenGates } from '@/ui/openGates'

interface HomeDoors {
  openScreen: (route: '/friends' | '/contacts' | '/new-group') => void
  openChat: (conv: Conversation) => void
  /** `onOpen` runs before its screen comes. */
  startChat: (user: Person, onOpen: () => void) => Promise<void>
}

/** The ways from the chats list to another screen, all behind one gate. */
export function useHomeDoors(): HomeDoors {
  const { mayOpen, run } = useOpenGates()

  return useMemo(
    () => ({
      openScreen: (route) => {
        if (mayOpen()) router.push(route)
      },
      openChat: ({ id, isSaved, name }) => {
        if (!mayOpen()) return
        useChat.getState().loadAhead(id)
        const title = isSaved ? t('chats.saved') : name
        router.push({ pathname: '/chat/[id]', params: { id: String(id), name: title } })
      },
      startChat: ({ id, displayName, username }, onOpen) => {
        const name = shownName(id, displayName || username)
        return run((stillHere) => openPrivateChat({ userId: id, name, onOpen }, stillHere))
      },
    }),
    [mayOpen, run],
  )
}
