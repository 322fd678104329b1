import { storedSession, subscribeAccounts } from '@/core/session/heldAccounts'
import { useChat } from '@/messaging/chats/chatStore'
import { followRecord } from './accountRecord'

function follow(elsewhere: boolean): void {
  const { status, user, logout } = useChat.getState()
  if (status !== 'signedIn' || !user) return
  const held = storedSession(user.id)
  if (held) followRecord(held.user)
  else if (elsewhere) void logout()
}

/** The windows of the app share their accounts: one signed out, or changed, is so in all of them. */
export function followOtherWindows(): void {
  subscribeAccounts(follow)
}
