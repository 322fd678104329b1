type Entries<Value> = Record<number, Value>
type Part<Value> = Map<string, Value>

const PARTS = Symbol('parts')
const PART_COUNT = 256

interface Divided<Value> {
  [PARTS]?: Part<Value>[]
}

const partAt = <Value>(parts: Part<Value>[] | undefined, key: string | symbol) =>
  typeof key === 'string' ? parts?.[Number(key) & (PART_COUNT - 1)] : undefined

const readOnlyRecord: ProxyHandler<Divided<unknown>> = {
  get: (target, key) => partAt(target[PARTS], key)?.get(String(key)) ?? Reflect.get(target, key),
  has: (target, key) => partAt(target[PARTS], key)?.has(String(key)) || Reflect.has(Object.prototype, key),
  ownKeys: (target) => (target[PARTS] ?? []).flatMap((part) => [...part.keys()]),
  getOwnPropertyDescriptor(target, key) {
    const part = partAt(target[PARTS], key)
    if (!part?.has(String(key))) return undefined
    return { value: part.get(String(key)), enumerable: true, configurable: true, writable: true }
  },
  set: () => false,
  defineProperty: () => false,
  deleteProperty: () => false,
}

function partsOf<Value>(entries: Entries<Value>): Part<Value>[] {
  const divided = (entries as Divided<Value>)[PARTS]
  if (divided) return divided
  const parts = Array.from({ length: PART_COUNT }, () => new Map<string, Value>())
  for (const [key, value] of Object.entries(entries)) partAt(parts, key)?.set(key, value)
  return parts
}

function withPart<Value>(entries: Entries<Value>, id: number, change: (part: Part<Value>) => void) {
  const parts = partsOf(entries).slice()
  const index = id & (PART_COUNT - 1)
  const part = new Map(parts[index])
  change(part)
  parts[index] = part
  return new Proxy({ [PARTS]: parts }, readOnlyRecord) as Entries<Value>
}

/**
 * A copy of the record with another value for one id. It reads like any object, but shares all that has not
 * changed: copying a plain object with a thousand scattered ids costs more than a new message may.
 */
export function withEntry<Value>(entries: Entries<Value>, id: number, value: Value): Entries<Value> {
  return entries[id] === value ? entries : withPart(entries, id, (part) => part.set(String(id), value))
}

export function withoutEntry<Value>(entries: Entries<Value>, id: number): Entries<Value> {
  return id in entries ? withPart(entries, id, (part) => part.delete(String(id))) : entries
}
