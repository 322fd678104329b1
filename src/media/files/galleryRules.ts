import { isolateLtr } from '@/i18n/direction'
import { clockText } from '@/i18n/format'
import type { TextKey } from '@/i18n/text'
import type { OutgoingMessage } from '@/messaging/messages/records'
import type { SaveKind } from '@/platform/types'
import type { UploadResult } from './uploads'

/** Most items of one send. */
export const MAX_PICK = 10
/** Pictures are made this small before they go up, in px. */
export const SEND_MAX_SIDE = 1920
/** Per cent. */
export const SEND_QUALITY = 88
export const GALLERY_PAGE = 120

/** A message planned from a finished upload. */
export type MediaSend = OutgoingMessage

type MediaKind = 'image' | 'video'
type Results = readonly (UploadResult | null)[]

/** The order is that of choosing. `full`: the item was refused. */
export function toggleSelected(
  chosen: readonly string[],
  id: string,
  max = MAX_PICK,
): { selected: string[]; full: boolean } {
  if (chosen.includes(id)) return { selected: chosen.filter((other) => other !== id), full: false }
  if (chosen.length >= max) return { selected: [...chosen], full: true }
  return { selected: [...chosen, id], full: false }
}

export function newAlbumId(now = Date.now(), random: () => number = Math.random): string {
  const digit = () => Math.floor(random() * 36).toString(36)
  return `al${Math.max(0, Math.floor(now)).toString(36)}${Array.from({ length: 8 }, digit).join('')}`
}

/** The length of a video in ms; in Latin digits. */
export function formatDuration(ms: number): string {
  return clockText(Math.max(0, Math.round(Number(ms) / 1000)) || 0)
}

export function tileSize(width: number, columns = 3, gap = 2): number {
  return Math.max(1, Math.floor((width - gap * (columns - 1)) / columns))
}

const MACHINE_MADE = /^(?:[\da-f]{8}-(?:[\da-f]{4}-){3}[\da-f]{12}|\d{6,})(?:\.([a-z\d]{1,8}))?$/i
const EXTENSIONS: Readonly<Record<MediaKind, Readonly<Record<string, string>>>> = {
  video: { 'video/quicktime': 'mov', 'video/webm': 'webm' },
  image: { 'image/png': 'png', 'image/gif': 'gif', 'image/webp': 'webp' },
}

/** Cameras and choosers often give a number for a name; people should see a word. */
export function pickedName(
  kind: MediaKind,
  name: string | null | undefined,
  mime: string,
  stamp = Date.now(),
): string {
  const given = name?.trim() ?? ''
  const machineMade = MACHINE_MADE.exec(given)
  if (given && !machineMade) return given
  const isVideo = kind === 'video'
  const extension =
    machineMade?.[1]?.toLowerCase() ??
    EXTENSIONS[isVideo ? 'video' : 'image'][mime] ??
    (isVideo ? 'mp4' : 'jpg')
  return `${isVideo ? 'video' : 'photo'}-${stamp}.${extension}`
}

/** The name of a picture that was made anew. */
export function sentImageName(name: string, mime: string): string {
  const dot = name.lastIndexOf('.')
  const ending = EXTENSIONS.image[mime] ?? 'jpg'
  return `${(dot > 0 ? name.slice(0, dot) : name).trim() || 'photo'}.${ending}`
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

export const saveKindOf = (type: string | null | undefined): SaveKind =>
  type === 'image' || type === 'video' ? type : 'file'

const extensionOf = (name: string) => /\.([a-z\d]{1,8})$/i.exec(name)?.[1]?.toLowerCase() ?? ''
const isJpeg = (extension: string) => extension === 'jpg' || extension === 'jpeg'

/** A saved picture is called after what it is: the service may have stored it in another form. */
export function saveNameOf(fileName: string | null | undefined, fileUrl: string, kind: SaveKind): string {
  const stored = fileUrl.split(/[?#]/)[0]?.split('/').at(-1) ?? ''
  const name = fileName?.trim() || stored || `tavik-${kind}`
  const to = extensionOf(stored)
  const from = extensionOf(name)
  if (!to || to === from || (kind === 'file' && from) || (isJpeg(to) && isJpeg(from))) return name
  return `${from ? name.slice(0, -from.length - 1) : name}.${to}`
}

const SAVE_ERRORS = new Map<string, TextKey>([
  ['ERR_SAVE_NETWORK', 'save.network'],
  ['ERR_SAVE_GONE', 'save.gone'],
  ['ERR_SAVE_DENIED', 'save.denied'],
])

export const saveErrorKey = (code?: string | null): TextKey => SAVE_ERRORS.get(code ?? '') ?? 'save.failed'

/** A path reads from the left, also within a Persian sentence. */
export const folderLabel = isolateLtr
