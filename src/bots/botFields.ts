import { withoutPiles } from '@/core/textCut'
import { isRecord, textOf } from '@/core/unknownValues'

// What bots send is read field by field: one of the wrong kind counts as missing.

/** For all that is drawn; what goes back to the bot stays as it came. */
export const shownText = (value: unknown): string => withoutPiles(textOf(value))

export const words = (value: unknown): string | undefined => shownText(value) || undefined

export const amount = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? value : undefined

export const records = (value: unknown): Record<string, unknown>[] =>
  Array.isArray(value) ? value.filter(isRecord) : []

/** Reads each record once, however often it is drawn. */
export function readOnce<Result>(
  read: (record: Record<string, unknown>) => Result,
): (record: Record<string, unknown>) => Result {
  const known = new WeakMap<object, Result>()
  return (record) => {
    const held = known.get(record)
    if (held !== undefined) return held
    const result = read(record)
    known.set(record, result)
    return result
  }
}
