/** How long a list of people may be offered without asking for it again. */
export const MENTION_CACHE_MS = 60_000

export interface MentionCache<Value> {
  load(key: string, fetch: () => Promise<Value>, clock: () => number): Promise<Value>
}

/** Keeps loaded values for a while; everyone who asks during a request shares it. */
export function mentionCache<Value>(lifetime = MENTION_CACHE_MS): MentionCache<Value> {
  const held = new Map<string, { at: number; value: Value }>()
  const inFlight = new Map<string, Promise<Value>>()

  return {
    load(key, fetch, clock) {
      const entry = held.get(key)
      if (entry && clock() - entry.at < lifetime) return Promise.resolve(entry.value)
      const running = inFlight.get(key)
      if (running) return running
      const request = fetch()
        .then((value) => {
          held.set(key, { at: clock(), value })
          return value
        })
        .finally(() => inFlight.delete(key))
      inFlight.set(key, request)
      return request
    },
  }
}
