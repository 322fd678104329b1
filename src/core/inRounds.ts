const MOST_APART_MS = 10_000

interface Round {
  changes: Set<string>
  timer: ReturnType<typeof setTimeout>
}

/**
 * Many small changes of a place are answered by one round of work, `firstMs` after the first of them. Whoever goes on
 * changing it must not have everybody load it each second: as long as `answer` says that it was work, the next
 * round comes later.
 */
export function inRounds(
  firstMs: () => number,
  answer: (place: number, changes: ReadonlySet<string>) => boolean,
) {
  const rounds = new Map<number, Round>()

  function begin(place: number, wait: number): Round {
    const changes = new Set<string>()
    const timer = setTimeout(() => {
      rounds.delete(place)
      if (changes.size > 0 && answer(place, changes)) begin(place, Math.min(MOST_APART_MS, wait * 2))
    }, wait)
    const round = { changes, timer }
    rounds.set(place, round)
    return round
  }

  return {
    note: (place: number, change: string): void =>
      void (rounds.get(place) ?? begin(place, firstMs())).changes.add(change),
    forget(): void {
      for (const { timer } of rounds.values()) clearTimeout(timer)
      rounds.clear()
    },
  }
}
