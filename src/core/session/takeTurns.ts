import { SessionOver, sessionGuard } from './sessionGuard'

interface Turn {
  outcome: Promise<unknown>
  isCurrent: () => boolean
}

/**
 * One after the other for each place, the first at once, however the one before it ends. What still waits as the
 * session ends fails with `SessionOver`.
 */
export function takeTurns() {
  const last = new Map<string | number, Turn>()
  return <Outcome>(place: string | number, work: () => Promise<Outcome>): Promise<Outcome> => {
    const isCurrent = sessionGuard()
    const begin = () => {
      if (!isCurrent()) throw new SessionOver()
      return work()
    }
    const before = last.get(place)
    const outcome = before?.isCurrent() ? before.outcome.then(begin, begin) : work()
    last.set(place, { outcome, isCurrent })
    return outcome
  }
}
