import type { RecordedVoice } from '@/chat/recording/voiceRecording'
import { isPassing } from '@/core/service/apiError'
import { accountInFront } from '@/core/session/accountTokens'
import { followSession } from '@/core/session/followSession'
import { sessionGuard } from '@/core/session/sessionGuard'
import { takeTurns } from '@/core/session/takeTurns'
import { t } from '@/i18n/text'
import { uploadForMessage } from '@/media/files/uploads'
import { newClientId } from '@/messaging/messages/localIds'
import { keepFile } from '@/platform/media/keepFile'
import { targetAt } from './fileTargets'
import { beginUpload, uploadFailed, wantsAgain } from './uploadsUnderWay'
import { type WaitingNote, waitingNotes } from './waitingNotes'

const inTurn = takeTurns()

/** false when it may be tried again. */
async function send(userId: number, note: WaitingNote, isKept: boolean): Promise<boolean> {
  const { clientId, place, replyTo, voice } = note
  const isCurrent = sessionGuard()
  const going = beginUpload(place, t('player.voiceMessage'), isKept)
  try {
    const uploaded = await uploadForMessage(note, going.progress)
    if (!isCurrent()) return true
    const target = targetAt(place)
    target.send({ ...target.planFile(uploaded, note, replyTo, voice), clientId })
    // The outbox has it now.
    waitingNotes.drop(userId, note)
    return true
  } catch (error) {
    if (!isCurrent()) return true
    uploadFailed(error)
    if (isPassing(error)) return false
    waitingNotes.drop(userId, note)
    return true
  } finally {
    going.end()
  }
}

/** Once the one before it in its chat has gone up, and again for as long as the user wants. Never fails. */
async function sendInTurn(userId: number, note: WaitingNote, isKept: boolean): Promise<void> {
  const isCurrent = sessionGuard()
  const isSettled = () => inTurn(note.place, () => send(userId, note, isKept)).catch(() => true)
  while (!(await isSettled()) && isCurrent()) {
    if (await wantsAgain(note.place, t('player.voiceMessage'), isKept)) continue
    if (isCurrent()) waitingNotes.drop(userId, note)
    return
  }
}

/** Where files outlive the app, so does the note. Done once the recorder may forget its file. */
export async function sendVoiceNote(
  place: string,
  { uri, name, mimeType, voice }: RecordedVoice,
  replyTo: number | null,
): Promise<void> {
  const userId = accountInFront()
  if (!userId) return
  const kept = keepFile(uri, name)
  const isKept = kept !== null
  const clientId = newClientId()
  const note = { clientId, place, uri: kept ?? uri, name, mimeType, replyTo, voice, at: Date.now() }
  if (isKept) waitingNotes.add(userId, note)
  const sending = sendInTurn(userId, note, isKept)
  if (!isKept) await sending
}

followSession({
  begin() {
    const userId = accountInFront()
    if (userId) for (const note of waitingNotes.all(userId)) void sendInTurn(userId, note, true)
  },
})
