import { gateOf } from '@/core/session/accountGate'
import { storedSession, subscribeAccounts } from '@/core/session/heldAccounts'
import { useChat } from '@/messaging/chats/chatStore'
import { refreshQuietly } from './accountRecord'

function follow(elsewhere: boolean): void {
  const { status, user, logout } = useChat.getState()
  if (!elsewhere || status !== 'signedIn' || !user) return
  const held = storedSession(user.id)
  if (!held) void logout()
  else if (gateOf(held.user) !== gateOf(user)) void refreshQuietly()
}

/** The windows of the app share their accounts: one signed out, or held at a gate, is so in all of them. */
export function followOtherWindows(): void {
  subscribeAccounts(follow)
}
