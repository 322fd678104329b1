import { accountInFront } from '@/core/session/accountTokens'
import { followSession } from '@/core/session/followSession'
import { sessionGuard } from '@/core/session/sessionGuard'
import { isRecord } from '@/core/unknownValues'
import { t, tp } from '@/i18n/text'
import { type PickedMedia, type ReadyFile, readyToSend, uploadAll } from '@/media/files/pickers'
import type { UploadSource } from '@/media/files/uploads'
import { newClientId } from '@/messaging/messages/localIds'
import { filesStay } from '@/platform/media/keepFile'
import { toast } from '@/ui/toast/toast'
import { targetAt } from './fileTargets'
import { beginUpload, uploadFailed } from './uploadsUnderWay'
import { type Waiting, waitingFiles } from './waitingFiles'

interface ChosenFiles extends Waiting {
  files: ReadyFile[]
  /** Of pictures and videos; null for another file. */
  caption: string | null
}

const waiting = waitingFiles<ChosenFiles>({
  name: 'files',
  isWhole: ({ files, caption }) =>
    Array.isArray(files) &&
    files.every((file) => isRecord(file) && typeof file.uri === 'string' && typeof file.name === 'string') &&
    (caption === null || typeof caption === 'string'),
  copiesOf: ({ files }) => files.filter(({ isCopy }) => isCopy).map(({ uri }) => uri),
})

const nameOf = (files: readonly { name: string }[]) =>
  files.length === 1 && files[0] ? files[0].name : tp('gallery.items', files.length)

/** Never fails. */
async function send(userId: number, chosen: ChosenFiles): Promise<void> {
  const { place, files, caption, replyTo } = chosen
  const isCurrent = sessionGuard()
  const going = beginUpload(place, nameOf(files), filesStay)
  const { results, error } = await uploadAll(files, going.progress)
  going.end()
  if (isCurrent()) {
    const target = targetAt(place)
    const plan =
      caption === null
        ? files.flatMap((file, at) => (results[at] ? [target.planFile(results[at], file, replyTo)] : []))
        : target.planMedia(results, caption, replyTo)
    plan.forEach(target.send)
    if (error && plan.length > 0) toast(t('gallery.someFailed'))
    else if (error) uploadFailed(error)
  }
  // What was left with its account goes out once that is back.
  if (isCurrent() || !filesStay) waiting.drop(userId, chosen)
}

const chosenNow = (chosen: Omit<ChosenFiles, 'clientId' | 'at'>): ChosenFiles => ({
  ...chosen,
  clientId: newClientId(),
  at: Date.now(),
})

function begin(userId: number, chosen: ChosenFiles): void {
  if (filesStay) waiting.add(userId, chosen)
  void send(userId, chosen)
}

/** Sends a file that the app may remove. Where files outlive the app, what was sent does, too. */
export function sendFile(place: string, file: UploadSource, replyTo: number | null): void {
  const userId = accountInFront()
  const files = [{ ...file, isCopy: true }]
  if (userId) begin(userId, chosenNow({ place, files, caption: null, replyTo }))
}

/** The same for pictures and videos, once they are small enough: what ends the app there is not tried again. */
export async function sendMedia(
  place: string,
  items: readonly PickedMedia[],
  caption: string,
  replyTo: number | null,
): Promise<void> {
  const userId = accountInFront()
  if (!userId) return
  const isCurrent = sessionGuard()
  const going = beginUpload(place, nameOf(items))
  const chosen = chosenNow({ place, files: await readyToSend(items), caption, replyTo })
  going.end()
  if (isCurrent()) begin(userId, chosen)
  else waiting.drop(userId, chosen)
}

followSession({
  begin() {
    const userId = accountInFront()
    if (userId) for (const chosen of waiting.all(userId)) void send(userId, chosen)
  },
})
