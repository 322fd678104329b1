type MediaKind = 'image' | 'video'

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
