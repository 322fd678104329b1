import { getDeviceId } from '@/core/device/deviceId'
import { keepSame } from '@/core/keepSame'
import type { ContactItem, ContactSyncAnswer } from '@/core/protocol'
import { api } from '@/core/service/api'
import { phoneBook } from '@/platform/otherApps/phoneBook'
import type { PhoneBookPermission } from '@/platform/types'
import { contactsData, isContactsOff, refusalWord } from './contactsData'
import { readSnapshot, writeLastSync, writeSnapshot } from './contactsFile'
import { putOff } from './contactsIntroRules'
import { load } from './contactsLoading'
import { bookFromRaw, planSync, requestOf, snapshotOf, type PhoneBookEntry } from './phoneBookRules'

export interface SyncResult {
  answer: ContactSyncAnswer
  /** The uploaded items, to which the answer points. */
  sent: ContactItem[]
}

type SessionCheck = () => boolean

const { getState: get, setState: set } = contactsData

export const permissionState = (): Promise<PhoneBookPermission> => phoneBook.permission()
export const askPermission = (): Promise<PhoneBookPermission> => phoneBook.ask()

export const readPhoneBook = async (): Promise<PhoneBookEntry[]> => bookFromRaw(await phoneBook.read())

async function mayRead(isCurrent: SessionCheck): Promise<boolean> {
  const permission = await permissionState()
  if (!isCurrent()) return false
  if (permission !== get().permission) set({ permission })
  return permission === 'granted'
}

const keepBook = (book: PhoneBookEntry[]) => set({ book: keepSame(get().book, book) })

/** Never fails. */
export async function readBookOnly(isCurrent: SessionCheck): Promise<null> {
  try {
    if (!(await mayRead(isCurrent))) return null
    const book = await readPhoneBook()
    if (isCurrent()) keepBook(book)
  } catch {
    // The book held before, if any, stays.
  }
  return null
}

/** Uploads the phone book, or what changed in it. Never fails: null when it came to nothing. */
export async function runSync(
  userId: number,
  isCurrent: SessionCheck,
  { full }: { full: boolean },
): Promise<SyncResult | null> {
  try {
    if (!(await mayRead(isCurrent)) || !get().syncOn) return null
    set({ syncing: true })
    return await upload(userId, isCurrent, full)
  } catch (failure) {
    if (refusalWord(failure) === 'sync_off') turnOff(userId)
    else if (isContactsOff(failure)) set({ available: false })
    return null
  } finally {
    if (isCurrent() && get().syncing) set({ syncing: false })
  }
}

function turnOff(userId: number): void {
  writeSnapshot(userId, null)
  set({ syncOn: false, book: [] })
}

async function upload(userId: number, isCurrent: SessionCheck, full: boolean): Promise<SyncResult | null> {
  const device = getDeviceId()
  const state = await api.contacts.syncState(device)
  if (!state.on) {
    turnOff(userId)
    return null
  }
  const book = await readPhoneBook()
  if (!isCurrent()) return null

  const snapshot = full ? null : readSnapshot(userId)
  let plan = planSync(book, snapshot?.digest === state.digest ? snapshot : null)
  let answer: ContactSyncAnswer
  try {
    answer = await api.contacts.sync(requestOf(plan, device))
  } catch (failure) {
    if (refusalWord(failure) !== 'full_needed' || plan.full) throw failure
    plan = planSync(book, null)
    answer = await api.contacts.sync(requestOf(plan, device))
  }
  const isAccepted = !answer.deferred && answer.digest === plan.digest
  writeSnapshot(userId, isAccepted ? snapshotOf(plan.set) : null)
  const now = Date.now()
  writeLastSync(userId, now)
  set({ lastSyncAt: now })
  await load()
  if (!isCurrent()) return null
  // Whom the service has not looked for, or not told of, would seem to be without an account.
  const unknown = putOff(answer, plan.items)
  if (!get().loadFailed) keepBook(book.filter(({ key }) => !unknown.has(key)))
  return { answer, sent: plan.items }
}
