/**
 * For reads that may overtake each other. Each is noted when it is asked; the answer tells then whether a
 * later one was taken before it, which makes it out of date.
 */
export function answerOrder<Key = void>(): (key: Key) => () => boolean {
  let asked = 0
  const taken = new Map<Key, number>()
  return (key) => {
    const number = ++asked
    return () => {
      if (number < (taken.get(key) ?? 0)) return false
      taken.set(key, number)
      return true
    }
  }
}
