import { sessionGuard } from '@/core/sessionGuard'
import { useChat } from './chatStore'

interface Steps {
  /** Somebody signed in; the same user may do so again without an end before it. */
  begin?: () => void
  end?: () => void
}

/** Lets a store live with the signed-in account. Begins at once when somebody is signed in already. */
export function followSession({ begin, end }: Steps): void {
  let userId = 0
  let isSame = () => false

  function look(): void {
    const { status, user } = useChat.getState()
    const idNow = status === 'signedIn' ? (user?.id ?? 0) : 0
    if (idNow === userId && (!userId || isSame())) return
    if (userId && idNow !== userId) end?.()
    userId = idNow
    isSame = sessionGuard()
    if (userId) begin?.()
  }

  useChat.subscribe((now, before) => {
    if (now.status !== before.status || now.user !== before.user) look()
  })
  look()
}
