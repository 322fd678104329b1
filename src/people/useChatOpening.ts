import { useCallback } from 'react'
import { useOpenGates } from '@/chat/openGates'
import { openPrivateChat } from '@/chat/openPerson'

/** Opens the private chat with a contact. */
export function useChatOpening(): (userId: number, name: string) => void {
  const { run } = useOpenGates()
  return useCallback(
    (userId, name) => void run((stillHere) => openPrivateChat({ userId, name }, stillHere)),
    [run],
  )
}
