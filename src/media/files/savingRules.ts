import { isolateLtr } from '@/i18n/direction'
import type { TextKey } from '@/i18n/text'
import type { SaveKind } from '@/platform/types'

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
