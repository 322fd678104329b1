/*
 * Converts between milliseconds and the protocol's UTC time texts, and holds a clock that can be
 * shifted.
 */
import type { Iso, Mute, Time } from '@/core/protocol'

export const SECOND = 1000
export const MINUTE = 60 * SECOND
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

export function timeOf(ms: number): Time {
  // Cuts off the milliseconds: 1999 gives `1970-01-01 00:00:01`.
  return new Date(ms).toISOString().slice(0, 19).replace('T', ' ')
}

export function timeMs(time: Time): number {
  // The added `Z` makes the text parse as UTC instead of the machine's own zone.
  return Date.parse(`${time.replace(' ', 'T')}Z`)
}

export function isoOf(ms: number): Iso {
  return `${new Date(ms).toISOString().slice(0, 19)}Z`
}

/** The service's own time, which tests can move ahead. */
export class Clock {
  private ahead = 0

  now(): number {
    // Real time keeps running underneath the shift.
    return Date.now() + this.ahead
  }

  time(inMs = 0): Time {
    return timeOf(this.now() + inMs)
  }

  advance(ms: number): void {
    this.ahead += ms
  }

  reset(): void {
    this.ahead = 0
  }

  /** Mutes and time-outs end by themselves. */
  running<T extends Mute>(until: T): T | null {
    return until === 'forever' || (until !== null && until > this.time()) ? until : null
  }
}
