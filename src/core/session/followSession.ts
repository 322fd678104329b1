import { sessionGuard } from './sessionGuard'

interface Steps {
  /** Somebody signed in; the same user may do so again without an end before it. */
  begin?: () => void
  end?: () => void
}

const followers: Steps[] = []
let userId = 0
let isCurrent = () => false

/** Lets a store live with the signed-in account. Begins at once when somebody is signed in already. */
export function followSession(steps: Steps): void {
  followers.push(steps)
  if (userId) steps.begin?.()
}

/** For the chat store, which holds the session. `idNow`: who is signed in, 0 for nobody. */
export function tellFollowers(idNow: number): void {
  if (idNow === userId && (!userId || isCurrent())) return
  const hasEnded = userId !== 0 && idNow !== userId
  userId = idNow
  isCurrent = sessionGuard()
  for (const { begin, end } of followers) {
    if (hasEnded) end?.()
    if (idNow) begin?.()
  }
}
