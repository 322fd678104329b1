import type { StoreApi, UseBoundStore } from 'zustand'
import { getDeviceId } from '@/core/device/deviceId'
import { setNameSource } from '@/core/displayNames'
import { mapChanged, without } from '@/core/keepSame'
import type { NameMaps } from '@/core/nameRules'
import type { Contact, UserStatus } from '@/core/protocol'
import { api } from '@/core/service/api'
import { registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { sessionGuard } from '@/core/session/sessionGuard'
import { succeeds } from '@/core/succeeds'
import { textOf } from '@/core/unknownValues'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import type { EventPayload } from '@/messaging/eventPayload'
import { foreground } from '@/platform/device/foreground'
import { toast } from '@/ui/toast/toast'
import { rowHasPresence } from './contactListRules'
import { contactsData, noContacts, signedInId, type ContactsState } from './contactsData'
import { addHidden, clearHidden, markIntro, readIntro, readLastSync, writeSnapshot } from './contactsFile'
import { forgetLoading, load, loadMissing, nicknameNews } from './contactsLoading'
import { normalizeIranMobile } from './phoneBookRules'
import { readBookOnly, runSync, type SyncResult } from './phoneBookSync'

export const SYNC_EVERY_MS = 6 * 60 * 60 * 1000
const AFTER_SIGN_IN_MS = 2000

interface SyncOptions {
  /** Even if the last one was not long ago. */
  force?: boolean
  /** The whole book, not only its changes. */
  full?: boolean
}

interface ContactsActions {
  /** Never fails. */
  load: () => Promise<void>
  /** Accepts the introduction; a sync must be asked for. */
  agree: () => void
  /** Never fails: null when nothing was uploaded. */
  syncNow: (options?: SyncOptions) => Promise<SyncResult | null>
  /** false when the service did not take it. */
  setSyncOn: (on: boolean) => Promise<boolean>
  /** Its failure passes to the caller. */
  remove: (contact: Contact) => Promise<void>
  /** false when the service refused. */
  removeAll: () => Promise<boolean>
  reset: () => void
}

const { getState: get, setState: set } = contactsData

let running: { run: Promise<SyncResult | null>; force: boolean; full: boolean } | null = null
let retryTimer: ReturnType<typeof setTimeout> | undefined
let signInTimer: ReturnType<typeof setTimeout> | undefined

function agree(): void {
  const userId = signedInId()
  if (!userId) return
  markIntro(userId, 'done')
  set({ consented: true })
}

async function syncNow({ force = false, full = false }: SyncOptions = {}): Promise<SyncResult | null> {
  const userId = signedInId()
  if (!userId || !get().syncOn || readIntro(userId) !== 'done') return null
  const isCurrent = sessionGuard()
  if (running) {
    const isEnough = (running.force || !force) && (running.full || !full)
    const result = await running.run
    if (isEnough) return result
    return isCurrent() ? syncNow({ force, full }) : null
  }
  const elapsed = Date.now() - readLastSync(userId)
  // A time in the future was written by a clock that was wrong.
  if (!force && elapsed >= 0 && elapsed < SYNC_EVERY_MS) {
    return get().book.length ? null : readBookOnly(isCurrent)
  }
  const sync = { run: runSync(userId, isCurrent, { full }), force, full }
  running = sync
  const result = await sync.run
  if (running === sync) running = null
  if (result && result.answer.deferred > 0 && isCurrent()) retryIn(result.answer.retryAfterS)
  return result
}

/** For what the service has put off. */
function retryIn(seconds: number): void {
  clearTimeout(retryTimer)
  const delay = seconds > 0 ? Math.min(seconds * 1000, SYNC_EVERY_MS) : SYNC_EVERY_MS
  retryTimer = setTimeout(() => void syncNow({ force: true }), delay)
}

async function setSyncOn(on: boolean): Promise<boolean> {
  const userId = signedInId()
  if (!userId || !(await succeeds(api.contacts.setSync(getDeviceId(), on)))) return false
  if (on) agree()
  else {
    clearTimeout(retryTimer)
    writeSnapshot(userId, null)
  }
  set(on ? { syncOn: true } : { syncOn: false, book: [] })
  await (on ? syncNow({ force: true, full: true }) : load())
  return true
}

async function remove(contact: Contact): Promise<void> {
  const userId = signedInId()
  if (!userId) return
  await api.contacts.remove(contact.id)
  const key = contact.userId && normalizeIranMobile(contact.phone)
  if (key) {
    addHidden(userId, key)
    set(({ hiddenKeys }) => ({ hiddenKeys: { ...hiddenKeys, [key]: true } }))
  }
  await load()
}

async function removeAll(): Promise<boolean> {
  const userId = signedInId()
  if (!userId || !(await succeeds(api.contacts.removeAll()))) return false
  clearTimeout(retryTimer)
  writeSnapshot(userId, null)
  clearHidden(userId)
  const { rows, matchedKeys, hiddenKeys, savedNames, ownNames, notOnTavik, book } = noContacts
  set({ rows, matchedKeys, hiddenKeys, savedNames, ownNames, notOnTavik, book, syncOn: false })
  return true
}

function reset(): void {
  running = null
  clearTimeout(retryTimer)
  clearTimeout(signInTimer)
  forgetLoading()
  set(({ available }) => ({ ...noContacts, available }))
}

const actions: ContactsActions = { load, agree, syncNow, setSyncOn, remove, removeAll, reset }
contactsData.setState({ ...noContacts, ...actions })

export const useContacts = contactsData as unknown as UseBoundStore<StoreApi<ContactsState & ContactsActions>>

export const nameMapsOf = ({ nicknames, savedNames, ownNames }: ContactsState): Required<NameMaps> => ({
  nicknames,
  saved: savedNames,
  own: ownNames,
})

contactsData.subscribe((now, before) => {
  const isSame =
    now.nicknames === before.nicknames &&
    now.savedNames === before.savedNames &&
    now.ownNames === before.ownNames
  if (!isSame) setNameSource(nameMapsOf(now))
})

function onJoined({ name }: EventPayload<'contact:joined'>): void {
  if (!signedInId()) return
  const known = textOf(name).trim()
  toast(known ? t('push.contactJoined', { name: isolate(known) }) : t('push.contactJoinedSomeone'))
  void load()
}

function onNickname({ userId, nickname }: EventPayload<'nickname:changed'>): void {
  if (!signedInId() || !userId) return
  const name = textOf(nickname).trim()
  const change = nicknameNews.noted((nicknames) => {
    if ((nicknames[userId] ?? '') === name) return nicknames
    return name ? { ...nicknames, [userId]: name } : without(nicknames, [userId])
  })
  const nicknames = change(get().nicknames)
  if (nicknames !== get().nicknames) set({ nicknames })
}

function onStatus({ userId, isOnline, status, lastSeen }: UserStatus): void {
  const rows = mapChanged(get().rows, (row) => {
    if (row.userId !== userId || !rowHasPresence(row)) return row
    const next = { ...row, isOnline, status: status ?? row.status, lastSeen: lastSeen || row.lastSeen }
    const isSame =
      next.isOnline === row.isOnline && next.status === row.status && next.lastSeen === row.lastSeen
    return isSame ? row : next
  })
  if (rows !== get().rows) set({ rows })
}

registerSocketHandlers({
  connect: loadMissing,
  // Who comes and goes without a connection is not told.
  disconnect: forgetLoading,
  'contact:joined': onJoined,
  'contacts:changed': load,
  'nickname:changed': onNickname,
  'user:status': onStatus,
})

function begin(): void {
  running = null
  forgetLoading()
  if (get().syncing) set({ syncing: false })
  void load()
  clearTimeout(signInTimer)
  signInTimer = setTimeout(() => void syncNow(), AFTER_SIGN_IN_MS)
}

followSession({ begin, end: reset })
foreground.listen((isActive) => {
  if (isActive) void syncNow()
})
