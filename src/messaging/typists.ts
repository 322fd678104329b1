import { textOf } from '@/core/unknownValues'
import { withEntry } from './messages/recordById'

/** By chat or channel, then user id: the name of who types. */
export type Typing = Record<number, Record<number, string>>

interface Typist {
  userId: number
  username: string
  displayName: string
}

interface TypistsOptions {
  /** The user may be writing on another device, and need not be told. */
  myId: () => number | undefined
  typing: () => Typing
  setTyping: (typing: Typing) => void
  /** Who says nothing more for so long has stopped. */
  lapseMs: number
  /** Does the work after `ms`; the answer calls it off. */
  after: (ms: number, work: () => void) => () => void
}

/** Knows who types where, until they stop, write or fall silent. */
export function createTypists({ myId, typing, setTyping, lapseMs, after }: TypistsOptions) {
  const lapses = new Map<string, () => void>()
  const keyOf = (place: number, userId: number) => `${place}:${userId}`

  /** The map once somebody has stopped. */
  function without(place: number, userId: number): Typing {
    const key = keyOf(place, userId)
    lapses.get(key)?.()
    lapses.delete(key)
    const { [userId]: name, ...others } = typing()[place] ?? {}
    return name === undefined ? typing() : withEntry(typing(), place, others)
  }

  const stop = (place: number, userId: number) => setTyping(without(place, userId))

  return {
    without,
    stop,

    start(place: number, { userId, username, displayName }: Typist): void {
      if (userId === myId()) return
      const key = keyOf(place, userId)
      lapses.get(key)?.()
      lapses.set(
        key,
        after(lapseMs, () => stop(place, userId)),
      )
      const name = textOf(displayName) || textOf(username)
      const names = typing()[place]
      if (names?.[userId] !== name) setTyping(withEntry(typing(), place, { ...names, [userId]: name }))
    },

    forget(): void {
      for (const cancel of lapses.values()) cancel()
      lapses.clear()
    },
  }
}
