/*
 * Builds pictures and message attachments for the seed. Each function registers a file under a
 * name with `promiseFile`, hands over a function that makes the bytes, and puts the returned
 * address into the result.
 */
import type { Service } from '../base/service'
import type { StoredMessage } from '../base/world'
import { promiseFile } from '../files/uploads'
import { landscape, swatch } from './scenery'
import { hum, waveformOf } from './sound'

type Attachment = Partial<StoredMessage> & Pick<StoredMessage, 'type'>

export function portrait(service: Service, number: number): string {
  return promiseFile(service, `portrait-${number}.png`, () => swatch(number))
}

export function photo(service: Service, number: number, caption = ''): Attachment {
  const fileName = `landscape-${number}.png`
  const fileUrl = promiseFile(service, fileName, () => landscape(number))
  // The app sends words with a picture as an album of one.
  const albumId = caption ? `photo-${number}` : null
  // The size is a fixed figure, not measured from the picture.
  return { type: 'image', content: caption, fileUrl, fileName, fileSize: 60_000, albumId }
}

export function voiceNote(service: Service, seconds: number): Attachment {
  const fileName = `voice-${seconds}.wav`
  // The second number follows from the length, so equal lengths sound alike: 10 seconds gives 130
  // + 3 * 12 = 166.
  const fileUrl = promiseFile(service, fileName, () => hum(seconds, 130 + (seconds % 7) * 12))
  const voice = { d: seconds, w: waveformOf(seconds) }
  return { type: 'file', content: fileName, fileUrl, fileName, fileSize: seconds * 16_000, meta: { voice } }
}

export function textFile(service: Service, fileName: string, text: string): Attachment {
  // The size counts UTF-8 bytes, not characters; a Persian letter takes two.
  const bytes = Buffer.from(text)
  const fileUrl = promiseFile(service, `note-${bytes.length}.bin`, () => bytes)
  return { type: 'file', content: fileName, fileUrl, fileName, fileSize: bytes.length }
}
