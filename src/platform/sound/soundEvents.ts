import type { TavikAudioEvents } from '@/platform/calls/tavikAudioTypes'

type Event = keyof TavikAudioEvents
type Listener = (payload: never) => void

const listeners = new Map<Event, Set<Listener>>()

/** Brings an event of the phone's sound to those who listen. */
export function tellSound<Name extends Event>(event: Name, payload: TavikAudioEvents[Name]): void {
  for (const listener of listeners.get(event) ?? []) listener(payload as never)
}

export function addListener<Name extends Event>(
  event: Name,
  listener: (payload: TavikAudioEvents[Name]) => void,
): { remove(): void } {
  const heard = listeners.get(event) ?? new Set()
  listeners.set(event, heard.add(listener))
  return { remove: () => void heard.delete(listener) }
}
