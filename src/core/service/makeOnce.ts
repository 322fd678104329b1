import { followSession } from '@/core/session/followSession'
import { isUnanswered } from './apiError'

/** By what was asked for without an answer: all of its kind that were there before. */
const unsure = new Map<string, ReadonlySet<number>>()
followSession({ end: () => unsure.clear() })

interface Making<Row, Answer> {
  ask: () => Promise<Answer>
  isAlike: (row: Row) => boolean
  /** All of its kind, as they are held here. */
  held: readonly Row[]
  /** The same from the service. Rejects without an answer: nobody could tell then whether it is there. */
  look: () => Promise<readonly Row[]>
}

/**
 * Makes what others see at once. When only the answer is lost, it is there already and a second try would make it
 * twice: it is looked for, now and before the next try.
 */
export async function makeOnce<Row extends { id: number }, Answer>(
  wish: string,
  { ask, isAlike, held, look }: Making<Row, Answer>,
): Promise<Answer | Row> {
  const before = unsure.get(wish) ?? new Set(held.map(({ id }) => id))
  const find = async () => (await look()).find((row) => isAlike(row) && !before.has(row.id))
  let made: Answer | Row | undefined = unsure.has(wish) ? await find() : undefined
  try {
    made ??= await ask()
  } catch (failure) {
    if (!isUnanswered(failure)) throw failure
    unsure.set(wish, before)
    made = await find().catch(() => undefined)
    if (!made) throw failure
  }
  unsure.delete(wish)
  return made
}
