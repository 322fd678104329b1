import { monotonicNow } from '@/platform/device/monotonic'

const FRESH_MS = 60_000
const MOST_KNOWN = 200

export interface LoadOptions {
  /** Asks again, however new the last answer is. */
  fresh?: boolean
}

/**
 * Asks for the lists of places, each at most once a minute. `keep` hears the answers. The promises tell
 * whether the list is there, and never fail.
 */
export function timedLoads(
  fetch: (id: number) => Promise<unknown>,
  keep: (id: number, reply: unknown) => void,
) {
  const answered = new Map<number, { at: number; serverId: number }>()
  const running = new Map<number, { answer: Promise<boolean>; serverId: number }>()

  function start(id: number, serverId: number): Promise<boolean> {
    /** False for an answer that was forgotten while it was on its way: it may tell of the time before. */
    const isWanted = () => running.get(id)?.answer === answer && running.delete(id)
    const answer = fetch(id).then(
      (reply) => {
        if (!isWanted()) return false
        if (answered.size > MOST_KNOWN) answered.clear()
        answered.set(id, { at: monotonicNow(), serverId })
        keep(id, reply)
        return true
      },
      () => {
        isWanted()
        return false
      },
    )
    running.set(id, { answer, serverId })
    return answer
  }

  return {
    load(id: number, serverId: number, { fresh = false }: LoadOptions = {}): Promise<boolean> {
      if (!id) return Promise.resolve(false)
      const last = answered.get(id)
      if (!fresh && last && monotonicNow() - last.at < FRESH_MS) return Promise.resolve(true)
      return running.get(id)?.answer ?? start(id, serverId)
    },

    /** All of a server, and those of which nobody said where they belong. */
    forget(serverId: number): void {
      for (const map of [answered, running]) {
        for (const [id, entry] of map) if (!entry.serverId || entry.serverId === serverId) map.delete(id)
      }
    },

    clear(): void {
      answered.clear()
      running.clear()
    },
  }
}
