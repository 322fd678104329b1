import { useFocusEffect } from 'expo-router'
import { useCallback, useEffect, useState } from 'react'
import { useCall } from '@/calls/callStore'
import { isShutOut } from '@/core/service/apiError'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { monotonicNow } from '@/platform/device/monotonic'
import { leaveScreen } from '@/ui/leaveScreen'
import { toast } from '@/ui/toast/toast'
import { useWhenInFront } from '@/ui/useWhenInFront'

/** An old link may lead to a chat that is not the user's, or not any more. */
const isRefused = (id: number, error: unknown) =>
  isShutOut(error) && !useChat.getState().conversations.some((row) => row.id === id)

/**
 * Keeps the conversation open and read while its screen shows it, and leaves once it has gone away. True from
 * then on.
 */
export function useChatVisit(id: number): boolean {
  const [since] = useState(monotonicNow)
  const [refused, setRefused] = useState(false)
  const isGone = useChat(({ gone }) => (gone[id]?.at ?? 0) >= since) || refused

  useEffect(() => {
    const { openConversation, closeConversation } = useChat.getState()
    let isHere = true
    openConversation(id).catch((error: unknown) => {
      if (!isHere || !isRefused(id, error)) return
      setRefused(true)
      toast(t('chat.dmUnavailable'))
    })
    useCall.getState().queryParticipants(id)
    return () => {
      isHere = false
      closeConversation(id)
    }
  }, [id])

  useFocusEffect(useCallback(() => useChat.getState().focusConversation(id), [id]))
  useWhenInFront(isGone, leaveScreen)
  return isGone
}
