import type { RecordedVoice } from '@/chat/recording/voiceRecording'
import { sessionGuard } from '@/core/session/sessionGuard'
import { t, tp } from '@/i18n/text'
import { openAttachPanel } from '@/media/attach/AttachPanel'
import { type PickedMedia, pickFromCamera, pickFromSystem, uploadPicked } from '@/media/files/pickers'
import { uploadForMessage, type UploadSource } from '@/media/files/uploads'
import { mediaPicker } from '@/platform/media/mediaPicker'
import { removeCopy } from '@/platform/media/tempCopy'
import { useScreenOverlay } from '@/ui/layers/useScreenOverlay'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import type { FileTarget } from './fileTargets'
import { sendVoiceNote } from './sendVoiceNote'
import { beginUpload, uploadFailed, type UploadState, useUpload } from './uploadsUnderWay'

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

  const sendFile = useLatest(async (file: UploadSource) => {
    const isCurrent = sessionGuard()
    const going = beginUpload(target.place, file.name)
    const replyTo = takeReply()
    try {
      const uploaded = await uploadForMessage(file, going.progress)
      if (isCurrent()) target.send(target.planFile(uploaded, file, replyTo))
    } catch (error) {
      if (isCurrent()) uploadFailed(error)
    } finally {
      going.end()
    }
  })

  const sendVoice = useLatest((recorded: RecordedVoice) => sendVoiceNote(target.place, recorded, takeReply()))

  const sendMedia = useLatest(async (items: PickedMedia[], caption: string) => {
    const [first] = items
    if (!first) return
    const isCurrent = sessionGuard()
    const name = items.length === 1 ? first.name : tp('gallery.items', items.length)
    const going = beginUpload(target.place, name)
    const replyTo = takeReply()
    const { results, error } = await uploadPicked(items, going.progress)
    going.end()
    if (!isCurrent()) return
    const plan = target.planMedia(results, caption, replyTo)
    plan.forEach(target.send)
    if (error && plan.length > 0) toast(t('gallery.someFailed'))
    else if (error) uploadFailed(error)
  })

  /** A chooser may stay open for long: what it gives belongs to the session that opened it. */
  const choose = useLatest(async <Choice>(ask: () => Promise<Choice>, take: (choice: Choice) => unknown) => {
    const isCurrent = sessionGuard()
    try {
      const choice = await ask()
      if (isCurrent()) void take(choice)
    } catch {
      if (isCurrent()) toast(t(target.pickFailed))
    }
  })

  const attach = useScreenOverlay(() =>
    openAttachPanel({
      onSend: (items, caption) => void sendMedia(items, caption),
      onCamera: (kind) =>
        void choose(
          () => pickFromCamera(kind),
          (picked) => {
            if (picked === 'denied') toast(t('chat.cameraDenied'))
            else if (picked) void sendMedia(picked, '')
          },
        ),
      onSystemPicker: () => void choose(pickFromSystem, (picked) => picked && sendMedia(picked, '')),
      onFile: () =>
        void choose(
          mediaPicker.document,
          (file) => file && sendFile(file).finally(() => removeCopy(file.uri)),
        ),
    }),
  )

  return { upload, attach, sendVoice }
}
