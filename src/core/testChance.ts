// Chance that falls alike each time: a test that fails can be run again.

export function numbersFrom(seed: number): () => number {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

export function chanceFrom(seed: number) {
  const random = numbersFrom(seed)
  const below = (end: number) => Math.floor(random() * end)
  return { random, below, oneOf: <One>(list: readonly One[]): One => list[below(list.length)]! }
}

/** For a few random walks, or for more that look for what is rare. */
export const seeds = (count: string | undefined) =>
  Array.from({ length: Number(count) || 12 }, (_, i) => i + 1)
