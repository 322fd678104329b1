import { getDeviceId } from '@/core/device/deviceId'
import { keepSame } from '@/core/keepSame'
import { savedNameOf } from '@/core/nameRules'
import type { Contact } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isPassing, RETRY_MS } from '@/core/service/apiError'
import { getSocket } from '@/core/service/socket'
import { sessionGuard } from '@/core/session/sessionGuard'
import { readId, textOf, textOrNull } from '@/core/unknownValues'
import { answerOrder } from '@/messaging/answerOrder'
import { newsOver } from '@/messaging/newsOver'
import { contactsData, isContactsOff, signedInId, type ContactsState } from './contactsData'
import { readHidden, readIntro } from './contactsFile'
import { normalizeIranMobile } from './phoneBookRules'

const { getState: get, setState: set } = contactsData

/** Contacts and nicknames have both come in this session. */
let isComplete = false
let running: Promise<void> = Promise.resolve()
let retryTimer: ReturnType<typeof setTimeout> | undefined
const order = answerOrder()
export const nicknameNews = newsOver<ContactsState['nicknames']>()

export function forgetLoading(): void {
  isComplete = false
  clearTimeout(retryTimer)
}

/** Never fails. */
export function load(): Promise<void> {
  running = fetchAll()
  return running
}

/** Makes up for what could not be loaded before. */
export async function loadMissing(): Promise<void> {
  await running
  if (!isComplete) await load()
}

async function fetchAll(): Promise<void> {
  const userId = signedInId()
  if (!userId) return
  const isCurrent = sessionGuard()
  const isNewest = order()
  set({ consented: readIntro(userId) === 'done', loadFailed: false })
  const [list, nicknames, sync] = await Promise.allSettled([
    api.contacts.list(),
    nicknameNews.upToDate(api.friendNicknames().then(readNicknames)),
    api.contacts.syncState(getDeviceId()),
  ])
  if (!isCurrent() || (list.status === 'fulfilled' && !isNewest())) return
  const isOff = list.status === 'rejected' && isContactsOff(list.reason)
  isComplete = nicknames.status === 'fulfilled' && (list.status === 'fulfilled' || isOff)
  const mayComeLater = [list, nicknames].some(
    (answer) => answer.status === 'rejected' && isPassing(answer.reason),
  )
  // Without a connection the next one makes up for it.
  if (mayComeLater && getSocket()?.connected) {
    clearTimeout(retryTimer)
    retryTimer = setTimeout(loadMissing, RETRY_MS)
  }
  const change: Partial<ContactsState> = {
    loadFailed: list.status === 'rejected' && !isOff,
    // Nicknames do not depend on the contacts, which the service may have switched off.
    ...(nicknames.status === 'fulfilled' && { nicknames: nicknames.value }),
    ...(isOff && { available: false }),
    ...(list.status === 'fulfilled' && {
      ...readRows(list.value.contacts),
      available: true,
      loaded: true,
      notOnTavik: Number(list.value.notOnTavik) || 0,
      hiddenKeys: Object.fromEntries(readHidden(userId).map((key) => [key, true])),
      ...(sync.status === 'fulfilled' && { syncOn: Boolean(sync.value.on) }),
    }),
  }
  set(keepSame(get(), change))
}

function readNicknames(reply: Record<string, unknown>): ContactsState['nicknames'] {
  const nicknames: ContactsState['nicknames'] = {}
  for (const [id, name] of Object.entries(reply)) {
    if (readId(id) && typeof name === 'string' && name) nicknames[readId(id)] = name
  }
  return nicknames
}

type RowMaps = Pick<ContactsState, 'rows' | 'matchedKeys' | 'savedNames' | 'ownNames'>

function readContact(row: Contact | null): Contact | [] {
  if (!row || !readId(row.id)) return []
  return {
    ...row,
    userId: readId(row.userId) || null,
    phone: textOf(row.phone),
    firstName: textOf(row.firstName),
    lastName: textOf(row.lastName),
    ownName: textOrNull(row.ownName),
    avatar: textOrNull(row.avatar),
    lastSeen: textOrNull(row.lastSeen),
    joinedAt: textOrNull(row.joinedAt),
  }
}

function readRows(contacts: Contact[]): RowMaps {
  const rows = Array.isArray(contacts) ? contacts.flatMap(readContact) : []
  const maps: RowMaps = { rows, matchedKeys: {}, savedNames: {}, ownNames: {} }
  for (const row of rows) {
    if (!row.userId) continue
    const key = normalizeIranMobile(row.phone)
    if (key) maps.matchedKeys[key] = row.userId
    maps.savedNames[row.userId] = savedNameOf(row)
    maps.ownNames[row.userId] = row.ownName?.trim() || null
  }
  return maps
}
