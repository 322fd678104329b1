import { parseJson, readId } from '@/core/unknownValues'

export const PLAYED_CAP = 400

/** Oldest first; empty for a text that is no list. */
export function parsePlayed(text: string | null | undefined): number[] {
  const stored = parseJson(text)
  const ids = Array.isArray(stored) ? stored.map(readId).filter(Boolean) : []
  return [...new Set(ids)].slice(-PLAYED_CAP)
}

/** The newest stands last; the very same list for what is no id. */
export const addPlayed = (list: number[], id: number): number[] =>
  readId(id) ? [...list.filter((other) => other !== id), id].slice(-PLAYED_CAP) : list
