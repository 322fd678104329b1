import { accountInFront } from '@/core/session/accountTokens'
import { followSession } from '@/core/session/followSession'
import { sessionGuard } from '@/core/session/sessionGuard'
import { isRecord } from '@/core/unknownValues'
import { t, tp } from '@/i18n/text'
import { type PickedMedia, type ReadyFile, readyToSend, uploadAll } from '@/media/files/pickers'
import type { UploadSource } from '@/media/files/uploads'
import { newClientId } from '@/messaging/messages/localIds'
import { filesStay } from '@/platform/media/keepFile'
import { makeCopy } from '@/platform/media/tempCopy'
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

function begin(userId: number, chosen: ChosenFiles): void {
  if (filesStay) waiting.add(userId, chosen)
  void send(userId, chosen)
}

/** Shows at once what was chosen. What ends the app before it is ready is not tried again. */
async function sendOnceReady(
  chosen: readonly { name: string }[],
  makeReady: () => Promise<ReadyFile[]>,
  message: Pick<ChosenFiles, 'place' | 'caption' | 'replyTo'>,
): Promise<void> {
  const userId = accountInFront()
  if (!userId) return
  const isCurrent = sessionGuard()
  const going = beginUpload(message.place, nameOf(chosen))
  try {
    const ready = { ...message, files: await makeReady(), clientId: newClientId(), at: Date.now() }
    if (isCurrent()) begin(userId, ready)
    else waiting.drop(userId, ready)
  } finally {
    going.end()
  }
}

/** Rejects where the file cannot be read. Where files outlive the app, what was sent does, too. */
export const sendFile = (place: string, file: UploadSource, replyTo: number | null): Promise<void> =>
  sendOnceReady([file], async () => [{ ...file, uri: await makeCopy(file.uri), isCopy: true }], {
    place,
    caption: null,
    replyTo,
  })

/** The same for pictures and videos; one that cannot be made smaller goes as it is. */
export const sendMedia = (
  place: string,
  items: readonly PickedMedia[],
  caption: string,
  replyTo: number | null,
): Promise<void> => sendOnceReady(items, () => readyToSend(items), { place, caption, replyTo })

followSession({
  begin() {
    const userId = accountInFront()
    if (userId) for (const chosen of waiting.all(userId)) void send(userId, chosen)
  },
})
