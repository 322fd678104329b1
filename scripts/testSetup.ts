import 'fake-indexeddb/auto'

process.env.EXPO_OS ??= 'web'

// The web halves of the platform keep small files in localStorage, which Node lacks.
class MemoryStorage {
  private items = new Map<string, string>()
  get length() {
    return this.items.size
  }
  key(index: number) {
    return [...this.items.keys()][index] ?? null
  }
  getItem(key: string) {
    return this.items.get(key) ?? null
  }
  setItem(key: string, value: string) {
    this.items.set(key, String(value))
  }
  removeItem(key: string) {
    this.items.delete(key)
  }
  clear() {
    this.items.clear()
  }
}

globalThis.localStorage = new MemoryStorage() as unknown as Storage
