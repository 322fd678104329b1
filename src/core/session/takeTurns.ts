import { sessionGuard } from './sessionGuard'

interface Turn {
  done: Promise<void>
  isCurrent: () => boolean
}

/**
 * One after the other for each place, the first at once. What still waits as the session ends is dropped. The work
 * tells of its failures itself.
 */
export function takeTurns() {
  const last = new Map<string | number, Turn>()
  return (place: string | number, work: () => Promise<void>): Promise<void> => {
    const isCurrent = sessionGuard()
    const before = last.get(place)
    const done = before?.isCurrent() ? before.done.then(() => (isCurrent() ? work() : undefined)) : work()
    last.set(place, { done, isCurrent })
    return done
  }
}
