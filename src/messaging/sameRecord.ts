type Fields = Record<string, unknown>

const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null

/** Whether two JSON values say the same. */
export function sameRecord(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (!isObject(a) || !isObject(b) || Array.isArray(a) !== Array.isArray(b)) return false
  const keys = Object.keys(a)
  return keys.length === Object.keys(b).length && keys.every((key) => key in b && sameRecord(a[key], b[key]))
}

/** Records that were fetched again without a change stay the ones that screens have drawn. */
export function keepSame<Item extends { id: number }>(held: Item[], fetched: Item[]): Item[] {
  const byId = new Map(held.map((item) => [item.id, item]))
  const kept = fetched.map((item) => {
    const old = byId.get(item.id)
    return old && sameRecord(old, item) ? old : item
  })
  return kept.length === held.length && kept.every((item, i) => item === held[i]) ? held : kept
}
