import { freshOngoing, nextOngoingExpiry, type OngoingCalls } from './ongoingRules'

const MARGIN_MS = 50

/** Forgets calls of which the service has told nothing for a while. The answer looks, and looks again in time. */
export function createOngoingSweep(read: () => OngoingCalls, write: (calls: OngoingCalls) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined

  return function sweep(): void {
    clearTimeout(timer)
    const now = Date.now()
    const fresh = freshOngoing(read(), now)
    if (fresh !== read()) {
      // The change sweeps again.
      write(fresh)
      return
    }
    const expiry = nextOngoingExpiry(fresh)
    if (expiry !== null) timer = setTimeout(sweep, Math.max(0, expiry - now) + MARGIN_MS)
  }
}
