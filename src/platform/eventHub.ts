/** Brings events to those who listen. */
export function eventHub<Events extends object>() {
  type Name = keyof Events
  const listeners = new Map<Name, Set<(payload: never) => void>>()

  return {
    tell<Event extends Name>(event: Event, payload: Events[Event]): void {
      for (const listener of listeners.get(event) ?? []) listener(payload as never)
    },
    on<Event extends Name>(event: Event, listener: (payload: Events[Event]) => void): { remove(): void } {
      const heard = listeners.get(event) ?? new Set()
      listeners.set(event, heard.add(listener))
      return { remove: () => void heard.delete(listener) }
    },
  }
}
