import type { Secrets } from '@/platform/types'

const DATABASE = 'tavik-secrets'
const KEYS = 'keys'
const VALUES = 'values'
const KEY_NAME = 'aes'

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

/** Where the windows of the app tell each other what they have changed. */
const windows = typeof BroadcastChannel === 'undefined' ? null : new BroadcastChannel(DATABASE)

let database: Promise<IDBDatabase> | null = null
let sealingKey: Promise<CryptoKey> | null = null

function result<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}

function finished(transaction: IDBTransaction): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve()
    transaction.onerror = () => reject(transaction.error)
    transaction.onabort = () => reject(transaction.error)
  })
}

async function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open(DATABASE, 1)
  request.onupgradeneeded = () => {
    request.result.createObjectStore(KEYS)
    request.result.createObjectStore(VALUES)
  }
  const opened = await result(request)
  const forget = () => {
    database = null
    sealingKey = null
  }
  opened.onclose = forget
  opened.onversionchange = () => {
    opened.close()
    forget()
  }
  return opened
}

async function readOrMakeKey(): Promise<CryptoKey> {
  const db = await getDatabase()
  const held: CryptoKey | undefined = await result(db.transaction(KEYS).objectStore(KEYS).get(KEY_NAME))
  if (held) return held
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  // Another tab may have made one meanwhile; the first stays.
  const transaction = db.transaction(KEYS, 'readwrite')
  const store = transaction.objectStore(KEYS)
  const first: CryptoKey | undefined = await result(store.get(KEY_NAME))
  if (first) return first
  store.put(made, KEY_NAME)
  await finished(transaction)
  return made
}

/** Shares one attempt; a failed one is not remembered, so the next access tries anew. */
function getDatabase(): Promise<IDBDatabase> {
  database ??= openDatabase().catch((error: unknown) => {
    database = null
    throw error
  })
  return database
}

function getKey(): Promise<CryptoKey> {
  sealingKey ??= readOrMakeKey().catch((error: unknown) => {
    sealingKey = null
    throw error
  })
  return sealingKey
}

/** The browser's storage holds only what a key sealed that no script can read out. */
export const secrets: Secrets = {
  async get(name) {
    const db = await getDatabase()
    const sealed: Sealed | undefined = await result(db.transaction(VALUES).objectStore(VALUES).get(name))
    if (!sealed) return null
    const plain = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, await getKey(), sealed.data)
    return new TextDecoder().decode(plain)
  },
  async set(name, value) {
    const key = await getKey()
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(value))
    const transaction = (await getDatabase()).transaction(VALUES, 'readwrite')
    transaction.objectStore(VALUES).put({ iv, data } satisfies Sealed, name)
    await finished(transaction)
    windows?.postMessage(name)
  },
  async remove(name) {
    const transaction = (await getDatabase()).transaction(VALUES, 'readwrite')
    transaction.objectStore(VALUES).delete(name)
    await finished(transaction)
    windows?.postMessage(name)
  },
  listen(listener) {
    const hear = ({ data }: MessageEvent<unknown>) => listener(String(data))
    windows?.addEventListener('message', hear)
    return () => windows?.removeEventListener('message', hear)
  },
}
