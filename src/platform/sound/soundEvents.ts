import type { SoundEvents } from './callSoundTypes'

type Event = keyof SoundEvents
type Listener = (payload: never) => void

const listeners = new Map<Event, Set<Listener>>()

/** Brings an event of the call's sound to those who listen. */
export function tellSound<Name extends Event>(event: Name, payload: SoundEvents[Name]): void {
  for (const listener of listeners.get(event) ?? []) listener(payload as never)
}

export function onSound<Name extends Event>(
  event: Name,
  listener: (payload: SoundEvents[Name]) => void,
): { remove(): void } {
  const heard = listeners.get(event) ?? new Set()
  listeners.set(event, heard.add(listener))
  return { remove: () => void heard.delete(listener) }
}
