import { Redirect } from 'expo-router'
import { gateOf } from '@/core/session/accountGate'
import { useChat } from '@/messaging/chats/chatStore'

/** To the first screen that may be shown now; an address behind a closed guard would leave a blank page. */
export function HomeRedirect() {
  const signedIn = useChat((state) => state.status === 'signedIn')
  const gated = useChat((state) => gateOf(state.user) !== null)
  if (!signedIn) return <Redirect href="/login" />
  return <Redirect href={gated ? '/account' : '/'} />
}
