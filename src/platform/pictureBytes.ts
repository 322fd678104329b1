const STARTS: readonly [mime: string, start: RegExp][] = [
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/png', /^\x89PNG/],
  ['image/gif', /^GIF8/],
  ['image/webp', /^RIFF[^]{4}WEBP/],
]

/** How many bytes of a file tell what it is. */
export const PICTURE_START = 12

/** What a file is by its first bytes, whatever its name says; null for other than the web's pictures. */
export function pictureMime(start: Uint8Array): string | null {
  const text = String.fromCharCode(...start.subarray(0, PICTURE_START))
  return STARTS.find(([, begins]) => begins.test(text))?.[0] ?? null
}

/** A GIF would lose its motion, and a small picture only its quality. */
export function staysAsIs(mime: string | null, width: number, height: number, maxSide: number): boolean {
  return mime === 'image/gif' || (mime !== null && Math.max(width, height) <= maxSide)
}
