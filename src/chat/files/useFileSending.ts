import type { RecordedVoice } from '@/chat/recording/voiceRecording'
import { sessionGuard } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { openAttachPanel } from '@/media/attach/AttachPanel'
import { type PickedMedia, pickFromCamera, pickFromSystem } from '@/media/files/pickers'
import { mediaPicker } from '@/platform/media/mediaPicker'
import { useScreenOverlay } from '@/ui/layers/useScreenOverlay'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import type { FileTarget } from './fileTargets'
import { sendFile, sendMedia } from './sendChosen'
import { sendVoiceNote } from './sendVoiceNote'
import { type UploadState, useUpload } from './uploadsUnderWay'

interface FileSending {
  upload: UploadState | null
  /** Opens the attach panel. */
  attach: () => void
  sendVoice: (recorded: RecordedVoice) => Promise<void>
}

/**
 * Lets the user choose files, sends them up and then posts them. The work goes on when its screen closes, but
 * not into another account. `takeReply` gives the message to answer and takes it off the composer.
 */
export function useFileSending(target: FileTarget, takeReply: () => number | null): FileSending {
  const upload = useUpload(target.place)

  const sendVoice = useLatest((recorded: RecordedVoice) => sendVoiceNote(target.place, recorded, takeReply()))

  const sendPicked = useLatest((items: PickedMedia[], caption: string) =>
    sendMedia(target.place, items, caption, takeReply()),
  )

  /** A chooser may stay open for long: what it gives belongs to the session that opened it. */
  const choose = useLatest(async <Choice>(ask: () => Promise<Choice>, take: (choice: Choice) => unknown) => {
    const isCurrent = sessionGuard()
    try {
      const choice = await ask()
      if (isCurrent()) await take(choice)
    } catch {
      if (isCurrent()) toast(t(target.pickFailed))
    }
  })

  const attach = useScreenOverlay(() =>
    openAttachPanel({
      onSend: (items, caption) => void sendPicked(items, caption),
      onCamera: (kind) =>
        void choose(
          () => pickFromCamera(kind),
          (picked) => {
            if (picked === 'denied') toast(t('chat.cameraDenied'))
            else if (picked) void sendPicked(picked, '')
          },
        ),
      onSystemPicker: () => void choose(pickFromSystem, (picked) => picked && sendPicked(picked, '')),
      onFile: () =>
        void choose(mediaPicker.document, (file) => file && sendFile(target.place, file, takeReply())),
    }),
  )

  return { upload, attach, sendVoice }
}
