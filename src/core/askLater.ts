import { later } from './later'

/** Asks what cannot fail after `ms`, as once the typing rests. Called off, it drops an answer that still comes. */
export function askLater<Answer>(
  ms: number,
  ask: () => Promise<Answer>,
  take: (answer: Answer) => void,
): () => void {
  let isWanted = true
  const stop = later(ms, async () => {
    const answer = await ask()
    if (isWanted) take(answer)
  })
  return () => {
    isWanted = false
    stop()
  }
}
