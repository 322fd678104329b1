import { useFocusEffect, useRouter } from 'expo-router'
import { useCallback, useEffect, useState } from 'react'
import { useCall } from '@/calls/callStore'
import { useChat } from '@/messaging/chatStore'

/** The way back from a screen, also when it is the first one. */
export function useGoBack(): () => void {
  const router = useRouter()
  return useCallback(() => (router.canGoBack() ? router.back() : router.replace('/')), [router])
}

/**
 * Keeps the conversation open and read while its screen shows it, and leaves once it has gone away. True from
 * then on.
 */
export function useChatVisit(id: number): boolean {
  const goBack = useGoBack()
  const [since] = useState(Date.now)
  const isGone = useChat(({ gone }) => (gone[id]?.at ?? 0) >= since)

  useEffect(() => {
    const { openConversation, closeConversation } = useChat.getState()
    openConversation(id).catch(() => {})
    useCall.getState().queryParticipants(id)
    return () => closeConversation(id)
  }, [id])

  useFocusEffect(useCallback(() => useChat.getState().focusConversation(id), [id]))
  useFocusEffect(
    useCallback(() => {
      if (isGone) goBack()
    }, [isGone, goBack]),
  )
  return isGone
}
