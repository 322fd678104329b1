import type { VoiceInput } from '@/core/protocol'
import { isRecord } from '@/core/unknownValues'
import type { LocalFile } from '@/platform/types'
import { type Waiting, waitingFiles } from './waitingFiles'

/** A recorded voice note. Its `clientId` is that of its message: sent twice, it is there once. */
export interface WaitingNote extends Waiting, LocalFile {
  voice: VoiceInput
}

export const waitingNotes = waitingFiles<WaitingNote>({
  name: 'voice-notes',
  isWhole: ({ uri, name, mimeType, voice }) =>
    [uri, name, mimeType].every((text) => typeof text === 'string') && isRecord(voice),
  copiesOf: ({ uri }) => [uri],
})
