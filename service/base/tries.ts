/*
 * Keeps the times of every added try in memory by key, so the caller chooses the window when
 * counting.
 */
import type { Clock } from './clock'

/** Counts failures by key within a stretch of time. */
export class Tries {
  private readonly times = new Map<string, number[]>()

  constructor(private readonly clock: Clock) {}

  add(key: string): void {
    this.times.set(key, [...(this.times.get(key) ?? []), this.clock.now()])
  }

  /**
   * A try exactly withinMs old no longer counts. Counting removes nothing; forget and clear do.
   */
  count(key: string, withinMs: number): number {
    const from = this.clock.now() - withinMs
    return (this.times.get(key) ?? []).filter((time) => time > from).length
  }

  forget(key: string): void {
    this.times.delete(key)
  }

  clear(): void {
    this.times.clear()
  }
}
