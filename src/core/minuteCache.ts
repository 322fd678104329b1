import { monotonicNow } from '@/platform/device/monotonic'

const FRESH_MS = 60_000

export interface LoadOptions {
  /** Asks again, however new the last answer is. */
  fresh?: boolean
}

export type MinuteCache<Key, Value> = ReturnType<typeof minuteCache<Key, Value>>

/**
 * Gives an answer again for a minute after it came; everyone who asks while it is on its way shares it.
 * `arrived` hears of each once.
 */
export function minuteCache<Key, Value>(arrived?: (key: Key, value: Value) => void) {
  /** `at`: when it came, missing while it is on its way. */
  const answers = new Map<Key, { answer: Promise<Value>; at?: number }>()

  function ask(key: Key, fetch: () => Promise<Value>): Promise<Value> {
    const isWanted = () => answers.get(key)?.answer === answer
    const answer = fetch().then(
      (value) => {
        if (!isWanted()) throw new Error('Forgotten on its way: it may tell of the time before.')
        answers.set(key, { answer, at: monotonicNow() })
        arrived?.(key, value)
        return value
      },
      (failure: unknown) => {
        if (isWanted()) answers.delete(key)
        throw failure
      },
    )
    answers.set(key, { answer })
    return answer
  }

  return {
    load(key: Key, fetch: () => Promise<Value>, { fresh = false }: LoadOptions = {}): Promise<Value> {
      const held = answers.get(key)
      const isNew = held?.at === undefined || (!fresh && monotonicNow() - held.at < FRESH_MS)
      return held && isNew ? held.answer : ask(key, fetch)
    },

    forget(isConcerned: (key: Key) => boolean = () => true): void {
      for (const key of answers.keys()) if (isConcerned(key)) answers.delete(key)
    },
  }
}
