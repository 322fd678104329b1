import { parseJson } from '@/core/unknownValues'

export function parseFavorites(text: string | null | undefined): number[] {
  const value = parseJson(text)
  const ids = Array.isArray(value) ? value.map(Number) : []
  return [...new Set(ids.filter((id) => Number.isFinite(id) && id > 0))]
}

export const toggleFavorite = (ids: readonly number[], id: number): number[] =>
  ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]
