const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** Records of a list are known by their id, wherever they stand. */
function keyOf(item: unknown, place: number): unknown {
  return isObject(item) && 'id' in item ? item.id : place
}

function keepList(before: unknown[], next: unknown[]): unknown[] {
  const held = new Map(before.map((item, place) => [keyOf(item, place), item]))
  const kept = next.map((item, place) => keepSame(held.get(keyOf(item, place)), item))
  return kept.length === before.length && kept.every((item, place) => item === before[place]) ? before : kept
}

type Fields = Record<string, unknown>

/** Called for each person of a call, several times a second: it makes nothing that it need not. */
function keepRecord(before: Fields, next: Fields): Fields {
  const keys = Object.keys(next)
  let isSame = keys.length === Object.keys(before).length
  let kept = next
  for (const key of keys) {
    const value = keepSame(before[key], next[key])
    isSame &&= value === before[key] && Object.hasOwn(before, key)
    if (value === next[key]) continue
    if (kept === next) kept = { ...next }
    kept[key] = value
  }
  return isSame ? before : kept
}

/**
 * `next`, but with the records of `before` wherever they are equal, so that a reload redraws nothing. For
 * plain data as the service sends it.
 */
export function keepSame<T>(before: unknown, next: T): T {
  if (before === next || !isObject(before) || !isObject(next)) return next
  if (Array.isArray(before) !== Array.isArray(next)) return next
  const kept =
    Array.isArray(before) && Array.isArray(next)
      ? keepList(before, next)
      : keepRecord(before as Fields, next as Fields)
  return kept as T
}

/** The map without these ids; the same map when it holds none of them. */
export function without<T>(map: Record<number, T>, ids: Iterable<number>): Record<number, T> {
  const gone = [...ids].filter((id) => id in map)
  if (!gone.length) return map
  const rest = { ...map }
  for (const id of gone) delete rest[id]
  return rest
}

/** Keeps the very same list when no item changed. */
export function mapChanged<T>(list: T[], change: (item: T) => T): T[] {
  let next: T[] | null = null
  list.forEach((item, i) => {
    const changed = change(item)
    if (changed === item) return
    next ??= list.slice()
    next[i] = changed
  })
  return next ?? list
}
