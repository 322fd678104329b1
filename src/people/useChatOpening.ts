import { useCallback } from 'react'
import { openPrivateChat } from '@/chat/openPerson'
import { useOpenGates } from '@/ui/openGates'

/** Opens the private chat with a contact. */
export function useChatOpening(): (userId: number, name: string) => void {
  const { run } = useOpenGates()
  return useCallback(
    (userId, name) => void run((stillHere) => openPrivateChat({ userId, name }, stillHere)),
    [run],
  )
}
