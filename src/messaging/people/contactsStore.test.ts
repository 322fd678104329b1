import { afterEach, beforeEach, describe, expect, it, vi, type MockInstance } from 'vitest'
import { shownName } from '@/core/displayNames'
import type { Contact, ContactList, ContactSyncAnswer, ContactSyncBody } from '@/core/protocol'
import { api } from '@/core/service/api'
import { ApiError, networkError } from '@/core/service/apiError'
import { connect, disconnect, later, signIn, signOut, tell } from '@/messaging/testService'
import { phoneBook } from '@/platform/otherApps/phoneBook'
import { files } from '@/platform/storage/files'
import { markIntro, readHidden, readSnapshot, writeLastSync } from './contactsFile'
import { SYNC_EVERY_MS, useContacts } from './contactsStore'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

const store = () => useContacts.getState()
const settle = () => vi.advanceTimersByTimeAsync(0)
const row = (id: number, more: Partial<Contact> = {}) =>
  ({ id, userId: id, phone: `0912000000${id}`, firstName: `F${id}`, lastName: '', ...more }) as Contact
const listOf = (...contacts: Contact[]): ContactList => ({ contacts, notOnTavik: 0 })
const person = (firstName: string, number: string) => ({
  firstName,
  lastName: '',
  name: '',
  numbers: [number],
})

let list: MockInstance<typeof api.contacts.list>
let sync: MockInstance<typeof api.contacts.sync>
let uploads: ContactSyncBody[]
/** What the service holds for this device. */
let held: string | null

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2025, 0, 2) })
  localStorage.clear()
  uploads = []
  held = null
  list = vi.spyOn(api.contacts, 'list').mockResolvedValue(listOf(row(2, { ownName: ' Own ' }), row(3)))
  vi.spyOn(api, 'friendNicknames').mockResolvedValue({ 2: 'Nick', 0: 'x' })
  vi.spyOn(api.contacts, 'syncState').mockImplementation(async () => ({ on: true, digest: held }))
  sync = vi.spyOn(api.contacts, 'sync').mockImplementation(async (body): Promise<ContactSyncAnswer> => {
    uploads.push(body)
    held = body.digest
    return { onTavik: [], deferred: 0, retryAfterS: 0, digest: body.digest }
  })
  vi.spyOn(phoneBook, 'permission').mockResolvedValue('granted')
  vi.spyOn(phoneBook, 'read').mockResolvedValue([person('A', '09121111111')])
})

afterEach(() => {
  signOut()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

describe('loading', () => {
  it('gives people their names, also outside of screens, until the session ends', async () => {
    signIn()
    await settle()
    expect(store()).toMatchObject({
      loaded: true,
      matchedKeys: { '+989120000002': 2 },
      ownNames: { 2: 'Own', 3: null },
    })
    expect([shownName(2, 'x'), shownName(3, 'x'), shownName(4, 'x'), shownName(0, 'x')]).toEqual([
      'Nick',
      'F3',
      'x',
      'x',
    ])
    signOut()
    expect(shownName(2, 'x')).toBe('x')
  })

  it('leaves nothing in a contact that its row could not draw', async () => {
    const wrong = { firstName: 7, avatar: {}, lastSeen: [] } as unknown as Partial<Contact>
    list.mockResolvedValue(listOf(null as never, row(2, wrong)))
    signIn()
    await settle()
    expect(store().rows).toEqual([
      expect.objectContaining({ id: 2, firstName: '', avatar: null, lastSeen: null }),
    ])
  })

  it('that failed offline is repeated by every connection until it succeeds', async () => {
    list.mockRejectedValueOnce(networkError()).mockRejectedValueOnce(networkError())
    signIn()
    await settle()
    connect()
    await settle()
    expect(store().loaded).toBe(false)
    connect()
    await settle()
    expect(store().loaded).toBe(true)
    connect()
    await settle()
    expect(list).toHaveBeenCalledTimes(3)
  })

  it('that failed beside a connection is repeated by itself', async () => {
    signIn()
    await settle()
    disconnect()
    list.mockRejectedValueOnce(new ApiError('HTTP 502', 502)).mockResolvedValueOnce(listOf(row(4)))
    connect()
    await vi.advanceTimersByTimeAsync(5000)
    expect(store().rows.map(({ id }) => id)).toEqual([4])
  })

  it('of one account never reaches the next', async () => {
    const old = later<ContactList>()
    list.mockReturnValueOnce(old.answer).mockResolvedValueOnce(listOf())
    signIn()
    signOut()
    signIn(2)
    old.resolve(listOf(row(9)))
    await settle()
    expect(store().rows).toEqual([])
  })

  it('learns that the service has no contacts, and keeps the nicknames', async () => {
    list.mockRejectedValue(new ApiError('contacts_off', 400, 'contacts_off'))
    signIn()
    await settle()
    expect(store()).toMatchObject({ available: false, loaded: false, nicknames: { 2: 'Nick' } })
    signOut()
    expect(store().available).toBe(false)
  })
})

it('follows nicknames and presence, changing nothing without need', async () => {
  list.mockResolvedValue(listOf(row(2, { isOnline: false, status: 'busy' }), row(3)))
  signIn()
  await settle()
  const { rows, nicknames } = store()
  tell('nickname:changed', { userId: 2, nickname: ' Nick ' })
  tell('user:status', { userId: 3, isOnline: true, status: 'online', lastSeen: null })
  expect(store().nicknames).toBe(nicknames)
  expect(store().rows).toBe(rows)
  tell('nickname:changed', { userId: 2, nickname: '' })
  tell('user:status', { userId: 2, isOnline: true, status: 'online', lastSeen: null })
  expect(store().nicknames).toEqual({})
  expect(store().rows[0]).toMatchObject({ isOnline: true, status: 'online' })
  expect(store().rows[1]).toBe(rows[1])
})

describe('a sync', () => {
  beforeEach(async () => {
    markIntro(1, 'done')
    signIn()
    await settle()
  })

  it('uploads everything once, and then what changed', async () => {
    expect((await store().syncNow())?.sent).toHaveLength(1)
    await store().syncNow()
    expect(uploads).toHaveLength(1)
    vi.spyOn(phoneBook, 'read').mockResolvedValue([person('B', '09122222222')])
    vi.setSystemTime(Date.now() + SYNC_EVERY_MS)
    await store().syncNow()
    expect(uploads[1]).toMatchObject({
      full: false,
      base: uploads[0]?.digest,
      items: [{ phone: '+989122222222' }],
      removed: ['+989121111111'],
    })
  })

  it('sends everything when the service has lost its part, but asks only once more', async () => {
    await store().syncNow()
    const fullNeeded = new ApiError('full_needed', 400, 'full_needed')
    sync.mockRejectedValueOnce(fullNeeded)
    await store().syncNow({ force: true })
    expect(uploads.map(({ full }) => full)).toEqual([true, true])

    sync.mockClear()
    sync.mockRejectedValue(fullNeeded)
    expect(await store().syncNow({ force: true })).toBeNull()
    expect(sync.mock.calls.map(([{ full }]) => full)).toEqual([false, true])
    await store().syncNow({ force: true, full: true })
    expect(sync).toHaveBeenCalledTimes(3)
    expect(store().syncing).toBe(false)
  })

  it('is shared, unless more is asked for than the running one does', async () => {
    const runs = [store().syncNow(), store().syncNow(), store().syncNow({ force: true, full: true })]
    await Promise.all(runs)
    expect(uploads.map(({ full }) => full)).toEqual([true, true])
  })

  it('comes back for what the service has put off', async () => {
    sync.mockResolvedValueOnce({ onTavik: [], deferred: 1, retryAfterS: 60, digest: 'other' })
    await store().syncNow()
    expect(readSnapshot(1)).toBeNull()
    expect(store().book).toEqual([])
    await vi.advanceTimersByTimeAsync(60_000)
    expect(uploads).toHaveLength(1)
    expect(store().book).toHaveLength(1)
    expect(readSnapshot(1)?.digest).toBe(uploads[0]?.digest)
  })

  it('stops where the service has switched it off', async () => {
    await store().syncNow()
    sync.mockRejectedValue(new ApiError('sync_off', 400, 'sync_off'))
    await store().syncNow({ force: true })
    expect(store().syncOn).toBe(false)
    expect(readSnapshot(1)).toBeNull()
    expect(await store().syncNow({ force: true })).toBeNull()
  })

  it('offers nobody for whom the service has not looked', async () => {
    const answer = later<ContactSyncAnswer>()
    sync.mockReturnValueOnce(answer.answer)
    vi.spyOn(api.contacts, 'setSync').mockResolvedValue(undefined)
    const run = store().syncNow()
    await settle()
    expect(store().book).toEqual([])
    list.mockRejectedValueOnce(networkError())
    answer.resolve({ onTavik: [], deferred: 0, retryAfterS: 0, digest: '' })
    await run
    expect(store().book).toEqual([])
    await store().load()
    await store().syncNow()
    expect(store().book).toHaveLength(1)
    await store().setSyncOn(false)
    expect(store().book).toEqual([])
  })

  it('of an ended session changes nothing in the next one', async () => {
    const answer = later<ContactSyncAnswer>()
    sync.mockReturnValueOnce(answer.answer)
    const run = store().syncNow()
    await settle()
    expect(store().syncing).toBe(true)
    signOut()
    signIn(2)
    answer.resolve({ onTavik: [], deferred: 5, retryAfterS: 1, digest: '' })
    expect(await run).toBeNull()
    expect(store()).toMatchObject({ syncing: false, lastSyncAt: 0, book: [] })
  })

  it('is not kept from running by a clock that was wrong', async () => {
    writeLastSync(1, Date.now() + 1e12)
    await store().syncNow()
    expect(uploads).toHaveLength(1)
  })
})

it('does not offer a removed contact again', async () => {
  vi.spyOn(api.contacts, 'remove').mockResolvedValue()
  signIn()
  await settle()
  await store().remove(row(2))
  await store().remove(row(3, { userId: null }))
  expect(readHidden(1)).toEqual(['+989120000002'])
  expect(store().hiddenKeys).toEqual({ '+989120000002': true })
})

it('reads what is sound of a damaged file', () => {
  const snapshot = { digest: 'd', entries: { k: ['a', 'b', 'c'] } }
  const file = { snapshot, intro: 'done', lastSyncAt: 'x', hidden: [1, 'k'] }
  files.write('tavik-contacts-1.json', JSON.stringify(file))
  expect([readSnapshot(1), readHidden(1)]).toEqual([null, ['k']])
  files.write('tavik-contacts-1.json', '{')
  expect(readHidden(1)).toEqual([])
})
