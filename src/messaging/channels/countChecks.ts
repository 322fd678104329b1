import { monotonicNow } from '@/platform/device/monotonic'

/** News may be so much slower than an answer that counts the same message. */
const ABREAST_MS = 2000
const QUIET_MS = 1000
const MOST_QUIET_MS = 16_000

interface Counting {
  answeredAt: number
  toldAt: number
  /** Grows with each check, so that a busy server is left alone. */
  quietMs: number
  timer?: ReturnType<typeof setTimeout>
}

/**
 * Nobody can tell whether an answer counts what was told at the same moment. The counts of such a server are a
 * guess, and asked for once more when it is quiet there.
 */
export function createCountChecks(ask: (serverId: number) => void) {
  const servers = new Map<number, Counting>()
  let connectedAt = 0

  function countingOf(serverId: number): Counting {
    const known = servers.get(serverId) ?? { answeredAt: -Infinity, toldAt: -Infinity, quietMs: QUIET_MS }
    servers.set(serverId, known)
    return known
  }

  function askWhenQuiet(serverId: number, counting: Counting): void {
    clearTimeout(counting.timer)
    counting.timer = setTimeout(() => {
      counting.timer = undefined
      counting.quietMs = Math.min(MOST_QUIET_MS, counting.quietMs * 2)
      ask(serverId)
    }, counting.quietMs)
  }

  return {
    /** Something was written or read there. */
    told(serverId: number): void {
      const counting = countingOf(serverId)
      counting.toldAt = monotonicNow()
      const answeredFor = counting.toldAt - counting.answeredAt
      if (answeredFor > MOST_QUIET_MS) counting.quietMs = QUIET_MS
      if (counting.timer || answeredFor < ABREAST_MS) askWhenQuiet(serverId, counting)
    },

    guessed: (serverId: number): void => askWhenQuiet(serverId, countingOf(serverId)),

    answered(serverId: number, askedAt: number): void {
      const counting = countingOf(serverId)
      counting.answeredAt = monotonicNow()
      // What was written before the connection was not told.
      if (askedAt < Math.max(counting.toldAt, connectedAt)) askWhenQuiet(serverId, counting)
    },

    connected: (): void => void (connectedAt = monotonicNow()),

    forget(): void {
      for (const { timer } of servers.values()) clearTimeout(timer)
      servers.clear()
      connectedAt = 0
    },
  }
}
