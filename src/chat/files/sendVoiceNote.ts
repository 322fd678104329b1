import type { RecordedVoice } from '@/chat/recording/voiceRecording'
import { ApiError } from '@/core/service/apiError'
import { isGateCode } from '@/core/session/accountGate'
import { accountInFront } from '@/core/session/accountTokens'
import { followSession } from '@/core/session/followSession'
import { sessionGuard } from '@/core/session/sessionGuard'
import { takeTurns } from '@/core/session/takeTurns'
import { t } from '@/i18n/text'
import { uploadForMessage } from '@/media/files/uploads'
import { newClientId } from '@/messaging/messages/localIds'
import { isPassing } from '@/messaging/passingFailure'
import { keepFile } from '@/platform/media/keepFile'
import { targetAt } from './fileTargets'
import { beginUpload, uploadFailed } from './uploadsUnderWay'
import { addNote, dropNote, type WaitingNote, waitingNotes } from './waitingNotes'

const inTurn = takeTurns()

async function send(userId: number, note: WaitingNote, isKept: boolean): Promise<void> {
  const { clientId, place, replyTo, voice } = note
  const isCurrent = sessionGuard()
  const drop = () => {
    if (isCurrent()) dropNote(userId, note)
  }
  const going = beginUpload(place, t('player.voiceMessage'), isKept)
  try {
    const uploaded = await uploadForMessage(note, going.progress)
    if (!isCurrent()) return
    const target = targetAt(place)
    target.send({ ...target.planFile(uploaded, note, replyTo, voice), clientId })
    void target.whenSafe(clientId).then(drop)
  } catch (error) {
    if (isCurrent()) uploadFailed(error)
    // What else failed, or was held at a gate, is tried again when the app or the session next starts.
    if (!isPassing(error) && !(error instanceof ApiError && isGateCode(error.code))) drop()
  } finally {
    going.end()
  }
}

/** Once the one before it in its chat has gone up. Never fails. */
const sendInTurn = (userId: number, note: WaitingNote, isKept: boolean): Promise<void> =>
  inTurn(note.place, () => send(userId, note, isKept)).catch(() => {})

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
  if (isKept) addNote(userId, note)
  const sending = sendInTurn(userId, note, isKept)
  if (!isKept) await sending
}

followSession({
  begin() {
    const userId = accountInFront()
    if (userId) for (const note of waitingNotes(userId)) void sendInTurn(userId, note, true)
  },
})
