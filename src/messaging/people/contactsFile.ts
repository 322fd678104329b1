import { isRecord, parseJson, recordOrNull } from '@/core/unknownValues'
import { files } from '@/platform/storage/files'
import type { ContactsSnapshot, PhoneKey } from './phoneBookRules'

type IntroAnswer = 'later' | 'done'

/** What contact syncing remembers on this device, for each account on its own. */
interface ContactsFile {
  v: 1
  snapshot: ContactsSnapshot | null
  intro: IntroAnswer | null
  /** Epoch ms. */
  lastSyncAt: number
  /** Numbers of removed contacts, not to be offered again. */
  hidden: PhoneKey[]
}

const nameOf = (userId: number) => `tavik-contacts-${userId}.json`

const isText = (value: unknown): value is string => typeof value === 'string'

function isSnapshot(value: unknown): value is ContactsSnapshot {
  if (!isRecord(value) || !isText(value.digest) || !isRecord(value.entries)) return false
  return Object.values(value.entries).every(
    (names) => Array.isArray(names) && names.length === 2 && names.every(isText),
  )
}

/** One damaged field does not spoil the others. */
function readFile(userId: number): ContactsFile {
  const { snapshot, intro, lastSyncAt, hidden } = recordOrNull(parseJson(files.read(nameOf(userId)))) ?? {}
  return {
    v: 1,
    snapshot: isSnapshot(snapshot) ? snapshot : null,
    intro: intro === 'later' || intro === 'done' ? intro : null,
    lastSyncAt: Number.isFinite(lastSyncAt) ? Number(lastSyncAt) : 0,
    hidden: Array.isArray(hidden) ? hidden.filter(isText) : [],
  }
}

function change(userId: number, fields: Partial<ContactsFile>): void {
  files.write(nameOf(userId), JSON.stringify({ ...readFile(userId), ...fields }))
}

export const readSnapshot = (userId: number) => readFile(userId).snapshot
export const writeSnapshot = (userId: number, snapshot: ContactsSnapshot | null) =>
  change(userId, { snapshot })

export const readIntro = (userId: number) => readFile(userId).intro
export const markIntro = (userId: number, intro: IntroAnswer) => change(userId, { intro })

export const readLastSync = (userId: number) => readFile(userId).lastSyncAt
export const writeLastSync = (userId: number, lastSyncAt: number) => change(userId, { lastSyncAt })

export const readHidden = (userId: number) => readFile(userId).hidden
export const clearHidden = (userId: number) => change(userId, { hidden: [] })

export function addHidden(userId: number, key: PhoneKey): void {
  const hidden = readHidden(userId)
  if (!hidden.includes(key)) change(userId, { hidden: [...hidden, key] })
}
