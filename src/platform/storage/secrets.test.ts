import { expect, test } from 'vitest'
import { secrets } from './secrets'

const TOKEN = 'token-that-nobody-may-read'

function request<T>(asked: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    asked.onsuccess = () => resolve(asked.result)
    asked.onerror = () => reject(asked.error)
  })
}

test('keeps, replaces and removes a secret', async () => {
  expect(await secrets.get('a')).toBeNull()
  await secrets.set('a', 'سلام')
  await secrets.set('a', TOKEN)
  expect(await secrets.get('a')).toBe(TOKEN)
  await secrets.remove('a')
  expect(await secrets.get('a')).toBeNull()
})

test('what lies in the browser shows neither the secret nor its key', async () => {
  await secrets.set('b', TOKEN)
  const db = await request(indexedDB.open('tavik-secrets'))
  const all = db.transaction(['keys', 'values'])
  const [sealed] = (await request(all.objectStore('values').getAll())) as { data: ArrayBuffer }[]
  const [key] = (await request(all.objectStore('keys').getAll())) as CryptoKey[]
  db.close()
  expect(new TextDecoder().decode(sealed?.data)).not.toContain(TOKEN)
  expect(key?.extractable).toBe(false)
})
