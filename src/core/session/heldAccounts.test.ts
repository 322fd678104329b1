import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { User } from '@/core/protocol'

const store = new Map<string, string>()
/** How many of the next reads of a key fail. */
const failing = new Map<string, number>()
/** All writes fail, or those of one key. */
let writesFail: boolean | string = false
const writes: string[] = []
/** What happens besides as a key is written. */
let onWrite: (key: string) => void = () => {}
let tellOfChange: (key: string) => void = () => {}

vi.mock('@/platform/storage/secrets', () => ({
  secrets: {
    async get(key: string) {
      const left = failing.get(key) ?? 0
      if (left > 0) {
        failing.set(key, left - 1)
        throw new Error('store unreadable')
      }
      return store.get(key) ?? null
    },
    async set(key: string, value: string) {
      if (writesFail === true || writesFail === key) throw new Error('store full')
      writes.push(key)
      store.set(key, value)
      onWrite(key)
    },
    async remove(key: string) {
      if (writesFail) throw new Error('store locked')
      store.delete(key)
    },
    listen(listener: (key: string) => void) {
      tellOfChange = listener
    },
  },
}))

const user = (id: number) => ({ id, username: `u${id}`, displayName: '' }) as User
const session = (id: number) => ({ token: `t${id}`, user: user(id) })

function put(ids: number[], active: number | null = null, used: Record<number, number> = {}) {
  store.set('tavik.accounts', JSON.stringify({ v: 1, active, ids, used }))
  for (const id of ids) {
    store.set(`tavik.t.${id}`, `t${id}`)
    store.set(`tavik.u.${id}`, JSON.stringify(user(id)))
  }
}

const storedIds = () => JSON.parse(store.get('tavik.accounts') ?? '{"ids":[]}').ids

async function freshRun() {
  vi.resetModules()
  return import('./heldAccounts')
}

beforeEach(() => {
  store.clear()
  failing.clear()
  writes.length = 0
  writesFail = false
  onWrite = () => {}
})

describe('loading', () => {
  it('drops accounts without a usable session and activates the latest of the others', async () => {
    put([1, 2, 3, 4], null, { 1: 5, 4: 9 })
    store.set('tavik.t.4', '')
    store.set('tavik.u.2', '<html>')
    store.set('tavik.u.3', JSON.stringify(user(8)))
    const storage = await freshRun()
    expect((await storage.loadSession())?.user.id).toBe(1)
    expect(JSON.parse(store.get('tavik.accounts') ?? '')).toEqual({
      v: 1,
      active: 1,
      ids: [1],
      used: { 1: 5 },
    })
  })

  it('forgives one failed read', async () => {
    put([1], 1)
    failing.set('tavik.accounts', 1).set('tavik.t.1', 1).set('tavik.u.1', 1)
    expect((await (await freshRun()).loadSession())?.token).toBe('t1')
  })

  it('keeps an account whose entries cannot be read for the next start', async () => {
    put([1, 2], 1)
    failing.set('tavik.t.1', 2)
    const storage = await freshRun()
    expect((await storage.loadSession())?.user.id).toBe(2)
    expect(writes).toEqual([])
    await storage.saveSession(session(3))
    expect(storedIds()).toEqual([1, 2, 3])
    const next = await freshRun()
    await next.loadAccounts()
    expect(next.heldSessions().map((held) => held.user.id)).toEqual([1, 2, 3])
  })

  it('never writes over an index that it could not read', async () => {
    put([1, 2], 1)
    failing.set('tavik.accounts', 4)
    const storage = await freshRun()
    expect(await storage.loadSession()).toBeNull()
    await expect(storage.saveSession(session(3))).rejects.toThrow()
    expect(storage.storedSession(3)?.token).toBe('t3')
    expect(storedIds()).toEqual([1, 2])

    await storage.saveSession(session(4))
    expect(storedIds()).toEqual([1, 2, 3, 4])
    expect(store.get('tavik.t.3')).toBe('t3')
  })

  it('takes over the single session of earlier versions', async () => {
    store.set('tavik.token', 'old').set('tavik.user', JSON.stringify({ ...user(7), id: '7' }))
    expect(await (await freshRun()).loadSession()).toMatchObject({ token: 'old', user: { id: 7 } })
    expect([...store.keys()].sort()).toEqual(['tavik.accounts', 'tavik.t.7', 'tavik.u.7'])
  })
})

describe('changes', () => {
  it('refuses a sixth account and replaces a held one', async () => {
    put([1, 2, 3, 4, 5], 1)
    const storage = await freshRun()
    expect(await storage.saveSession(session(6))).toBe('full')
    expect(store.has('tavik.t.6')).toBe(false)
    expect(await storage.saveSession({ ...session(5), token: 'new' })).toBe('ok')
    expect(store.get('tavik.t.5')).toBe('new')
    expect(storage.accountIndex().active).toBe(5)
  })

  it('writes nothing for an account removed while it was being saved', async () => {
    const storage = await freshRun()
    await Promise.all([storage.saveSession(session(1)), storage.removeStoredAccount(1)])
    expect([...store.keys()]).toEqual(['tavik.accounts'])
    expect(storedIds()).toEqual([])
  })

  it('writes only what an update changed, and no empty token', async () => {
    put([1], 1)
    const storage = await freshRun()
    await storage.updateStoredSession(1, { token: '', user: { ...user(1), bio: 'hi' } })
    expect(writes).toEqual(['tavik.u.1'])
    expect(storage.storedSession(1)).toMatchObject({ token: 't1', user: { bio: 'hi' } })
  })

  it('tells when a removal could not be stored, and tells listeners before that', async () => {
    put([1], 1)
    const storage = await freshRun()
    await storage.loadAccounts()
    const seen: number[] = []
    storage.subscribeAccounts(() => {
      throw new Error('a bad listener')
    })
    storage.subscribeAccounts(() => seen.push(storage.heldSessions().length))
    writesFail = true
    await expect(storage.removeStoredAccount(1)).rejects.toThrow()
    expect(seen).toEqual([0])
  })

  it('loses no account that another window of the app has added', async () => {
    put([1], 1)
    const storage = await freshRun()
    await storage.loadAccounts()
    const heard: boolean[] = []
    storage.subscribeAccounts((elsewhere) => heard.push(elsewhere))
    put([1, 2], 2)
    tellOfChange('tavik.accounts')
    await storage.saveSession({ ...session(1), token: 'new' })
    expect(storedIds()).toEqual([1, 2])
    expect(storage.heldSessions()).toEqual([{ ...session(1), token: 'new' }, session(2)])
    expect(heard).toContain(true)
  })
})

describe('what the store could not take', () => {
  const claims = (tv: number) => `x.${Buffer.from(JSON.stringify({ tv })).toString('base64url')}.y`

  async function withUnstoredToken(token: string) {
    put([1, 2], 1)
    const storage = await freshRun()
    await storage.loadSession()
    const tokens = await import('./accountTokens')
    writesFail = true
    await tokens.renewToken(1, 't1', token)
    writesFail = false
    return { storage, token: () => tokens.tokenOf(1) }
  }

  /** Beside one that is stored. */
  async function withUnstoredAccount(failingWrites: typeof writesFail = true) {
    put([1], 1)
    const storage = await freshRun()
    await storage.loadSession()
    writesFail = failingWrites
    await expect(storage.saveSession(session(2))).rejects.toThrow()
    writesFail = false
    return storage
  }

  it('is newer than what the store holds, and stored at the next occasion', async () => {
    const { storage, token } = await withUnstoredToken('new')
    store.set('tavik.u.1', JSON.stringify({ ...user(1), bio: 'of another window' }))
    await storage.followOthers()
    expect(token()).toBe('new')
    await storage.updateStoredSession(1, { user: { ...user(1), bio: 'hi' } })
    expect(store.get('tavik.t.1')).toBe('new')
  })

  it.each([
    ['an older one of another window', 1, 2],
    ['a newer one of another window', 3, 3],
  ])('stands beside %s', async (_, theirs, kept) => {
    const { storage, token } = await withUnstoredToken(claims(2))
    store.set('tavik.t.1', claims(theirs))
    await storage.followOthers()
    expect(token()).toBe(claims(kept))
  })

  it('is a whole account, and stored at the next change of any account', async () => {
    const storage = await withUnstoredAccount()
    await storage.setActiveAccount(1)
    const next = await freshRun()
    await next.loadAccounts()
    expect(next.heldSessions()).toEqual([session(1), session(2)])
  })

  it('takes no account away that another window adds meanwhile', async () => {
    const storage = await withUnstoredAccount()
    onWrite = (key) => key === 'tavik.u.2' && put([1, 3], 3)
    await storage.setActiveAccount(1)
    expect(storedIds().sort()).toEqual([1, 2, 3])
  })

  it('is an index with a new account: the account stays', async () => {
    const storage = await withUnstoredAccount('tavik.accounts')
    await storage.followOthers()
    expect(storage.heldSessions().map(({ user: held }) => held.id)).toEqual([1, 2])
    await storage.setActiveAccount(1)
    expect(storedIds()).toEqual([1, 2])
  })
})
