import { gateOf } from '@/core/session/accountGate'
import type { ChatState } from '@/messaging/chats/chatState'
import { useChat } from '@/messaging/chats/chatStore'
import { useHeld } from '@/ui/motion/usePresence'

/** A slice of the chats; once their user has gone or stands at a gate, the home screen fades out as it was. */
export function useHomeChat<Value>(select: (state: ChatState) => Value): Value {
  const open = useChat(({ status, user }) => status === 'signedIn' && gateOf(user) === null)
  return useHeld(useChat(select), open)
}
