/*
 * Keeps recent requests, handshakes and events in memory, stamped with the service's clock, to be
 * read back by name.
 */
import type { Clock } from './clock'

const MOST = 5000

export interface LogEntry {
  at: number
  kind: 'request' | 'handshake' | 'event'
  name: string
  userId: number | null
  body: unknown
}

/** What arrived, for tests. Passwords stay out. */
export class Log {
  private entries: LogEntry[] = []

  constructor(private readonly clock: Clock) {}

  add(kind: LogEntry['kind'], name: string, userId: number | null, body?: unknown): void {
    this.entries.push({ at: this.clock.now(), kind, name, userId, body: withoutSecrets(body) })
    // The 5001st entry cuts the list to its newest 2500, so trimming does not happen on each add.
    if (this.entries.length > MOST) this.entries = this.entries.slice(-MOST / 2)
  }

  read(name?: string): LogEntry[] {
    return this.entries.filter((entry) => name === undefined || entry.name === name)
  }

  clear(): void {
    this.entries = []
  }
}

function withoutSecrets(body: unknown): unknown {
  if (typeof body !== 'object' || body === null || Array.isArray(body)) return body
  // Matches any key containing either word, such as `newPassword`; the key stays, so a test can
  // see it was sent.
  return Object.fromEntries(
    Object.entries(body).map(([key, value]) => [key, /password|token/i.test(key) ? '…' : value]),
  )
}
