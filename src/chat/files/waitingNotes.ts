import type { VoiceInput } from '@/core/protocol'
import { accountIndex, subscribeAccounts } from '@/core/session/heldAccounts'
import { isRecord, parseJson } from '@/core/unknownValues'
import { OUTBOX_MAX_AGE_MS } from '@/messaging/chats/outboxRules'
import { removeCopy } from '@/platform/media/tempCopy'
import { files } from '@/platform/storage/files'
import type { LocalFile } from '@/platform/types'

/** A recorded voice note that the service does not have yet. */
export interface WaitingNote extends LocalFile {
  /** Of its message: sent twice, it is there once. */
  clientId: string
  /** Of its `FileTarget`. */
  place: string
  replyTo: number | null
  voice: VoiceInput
  /** Epoch ms. */
  at: number
}

const nameOf = (userId: number) => `tavik-voice-notes-${userId}.json`

const isNote = (value: unknown): value is WaitingNote =>
  isRecord(value) &&
  [value.uri, value.name, value.mimeType, value.clientId, value.place].every(
    (text) => typeof text === 'string',
  ) &&
  isRecord(value.voice) &&
  typeof value.at === 'number'

function stored(userId: number): WaitingNote[] {
  const notes = parseJson(files.read(nameOf(userId)))
  return Array.isArray(notes) ? notes.filter(isNote) : []
}

function store(userId: number, notes: WaitingNote[]): void {
  if (notes.length > 0) files.write(nameOf(userId), JSON.stringify(notes))
  else files.remove(nameOf(userId))
}

export const addNote = (userId: number, note: WaitingNote): void => store(userId, [...stored(userId), note])

/** With its recording. */
export function dropNote(userId: number, note: WaitingNote): void {
  store(
    userId,
    stored(userId).filter(({ clientId }) => clientId !== note.clientId),
  )
  removeCopy(note.uri)
}

/** What waits for the account, the oldest first. Texts as old as that are given up as well. */
export function waitingNotes(userId: number): WaitingNote[] {
  const isOld = ({ at }: WaitingNote) => Date.now() - at >= OUTBOX_MAX_AGE_MS
  for (const note of stored(userId).filter(isOld)) dropNote(userId, note)
  return stored(userId)
}

let held = accountIndex().ids
subscribeAccounts(() => {
  const { ids } = accountIndex()
  const gone = held.filter((id) => !ids.includes(id))
  held = ids
  for (const id of gone) for (const note of stored(id)) dropNote(id, note)
})
