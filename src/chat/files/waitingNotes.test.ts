import { expect, it } from 'vitest'
import { removeStoredAccount, saveSession } from '@/core/session/heldAccounts'
import { aUser } from '@/messaging/testRecords'
import { addressOf, fileAt } from '@/platform/media/localFiles.web'
import { type WaitingNote, waitingNotes } from './waitingNotes'

const DAY_MS = 24 * 60 * 60 * 1000

const aNote = (clientId: string, at = Date.now()): WaitingNote => ({
  clientId,
  place: 'chat 1',
  uri: addressOf(new Blob(['hello'])),
  name: 'voice-1.m4a',
  mimeType: 'audio/mp4',
  replyTo: null,
  voice: { duration: 1 },
  at,
})

const isThere = ({ uri }: WaitingNote) =>
  fileAt(uri).then(
    () => true,
    () => false,
  )

it('keeps the notes of each account for days, and none of one that has signed out', async () => {
  for (const id of [1, 2]) await saveSession({ token: `token ${id}`, user: aUser({ id }) })
  const [old, first, second, other] = [
    aNote('old', Date.now() - 3 * DAY_MS),
    aNote('first', Date.now() - 2 * DAY_MS),
    aNote('second'),
    aNote('other'),
  ]
  for (const note of [old, first, second]) waitingNotes.add(1, note)
  waitingNotes.add(2, other)
  expect(waitingNotes.all(1)).toEqual([first, second])

  await removeStoredAccount(1)
  expect([waitingNotes.all(1), waitingNotes.all(2)]).toEqual([[], [other]])
  expect(await Promise.all([old, first, second, other].map(isThere))).toEqual([false, false, false, true])
})
