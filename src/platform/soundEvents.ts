import type { TavikAudioEvents } from './tavikAudioTypes'

type Listeners = { [Event in keyof TavikAudioEvents]?: Set<(payload: TavikAudioEvents[Event]) => void> }

/** Brings the events of the phone's sound to those who listen. */
export function soundEvents() {
  const listeners: Listeners = {}
  return {
    tell<Event extends keyof TavikAudioEvents>(event: Event, payload: TavikAudioEvents[Event]): void {
      for (const listener of listeners[event] ?? []) listener(payload)
    },
    addListener<Event extends keyof TavikAudioEvents>(
      event: Event,
      listener: (payload: TavikAudioEvents[Event]) => void,
    ): { remove(): void } {
      const heard: Set<typeof listener> = (listeners[event] ??= new Set() as never)
      heard.add(listener)
      return { remove: () => void heard.delete(listener) }
    },
  }
}
