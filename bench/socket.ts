type Listener = (...args: unknown[]) => void

/** In place of the real client: events come from the bench, and what the app sends goes nowhere. */
export class BenchSocket {
  connected = true
  active = true
  private listeners = new Map<string, Listener[]>()

  on(event: string, listener: Listener): this {
    this.listeners.set(event, [...(this.listeners.get(event) ?? []), listener])
    return this
  }

  off(): this {
    this.listeners.clear()
    return this
  }

  emit(): this {
    return this
  }

  timeout(): this {
    return this
  }

  disconnect(): void {
    this.connected = false
  }

  receive(event: string, payload: unknown): void {
    for (const listener of this.listeners.get(event) ?? []) listener(payload)
  }
}

export const io = () => new BenchSocket()
