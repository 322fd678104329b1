import { gateOf } from '@/core/accountGate'
import { getAuthToken, setAuthToken } from '@/core/restClient'
import { storedSession, subscribeAccounts } from '@/core/sessionStorage'
import { setSocketToken } from '@/core/socket'
import { useChat } from '@/messaging/chats/chatStore'
import { refreshMe } from './sessionWatch'

function follow(elsewhere: boolean): void {
  const { status, user, logout } = useChat.getState()
  if (!elsewhere || status !== 'signedIn' || !user) return
  const held = storedSession(user.id)
  if (!held) {
    void logout()
    return
  }
  if (held.token === getAuthToken() && gateOf(held.user) === gateOf(user)) return
  setAuthToken(held.token, user.id)
  setSocketToken(held.token)
  refreshMe().catch(() => {})
}

/** The windows of the app share their accounts: one signed out, or given a new token, is so in all of them. */
export function followOtherWindows(): void {
  subscribeAccounts(follow)
}
