import type { OutgoingMessage } from '@/messaging/messages/records'
import type { UploadResult } from './uploads'

/** A message planned from a finished upload. */
export type MediaSend = OutgoingMessage

type Results = readonly (UploadResult | null)[]

export function newAlbumId(now = Date.now(), random: () => number = Math.random): string {
  const digit = () => Math.floor(random() * 36).toString(36)
  return `al${Math.max(0, Math.floor(now)).toString(36)}${Array.from({ length: 8 }, digit).join('')}`
}

const isMedia = ({ type }: UploadResult): boolean => type === 'image' || type === 'video'

const isUploaded = (result: UploadResult | null): result is UploadResult => result !== null

const fileOf = ({ url, fileName, fileSize }: UploadResult) => ({ fileUrl: url, fileName, fileSize })

/** One album, with the caption on its first picture or video. */
export function planChatSends(
  results: Results,
  caption: string,
  replyTo: number | null,
  albumId: string,
): MediaSend[] {
  let pending = caption.trim()
  const plan = results.filter(isUploaded).map((result, index): MediaSend => {
    const file = { ...fileOf(result), replyTo: index === 0 ? replyTo : null }
    if (!isMedia(result)) {
      return { content: result.fileName || 'file', type: result.type || 'file', ...file }
    }
    const content = pending
    pending = ''
    return { content, type: result.type, ...file, albumId }
  })
  if (pending && plan.length > 0) plan.push({ content: pending, type: 'text', replyTo: null })
  return plan
}

/** Channels have no albums; the caption goes with the first file, whatever it is. */
export function planChannelSends(results: Results, caption: string, replyTo: number | null): MediaSend[] {
  return results.filter(isUploaded).map((result, index) => ({
    content: index === 0 ? caption.trim() : '',
    type: isMedia(result) ? result.type : 'file',
    ...fileOf(result),
    replyTo: index === 0 ? replyTo : null,
  }))
}
