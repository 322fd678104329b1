/** Phones take names of 255 bytes, and a Persian letter has two. */
const LONGEST_BYTES = 240

function bytesOf(character: string): number {
  const point = character.codePointAt(0) ?? 0
  return point < 0x80 ? 1 : point < 0x800 ? 2 : point < 0x10000 ? 3 : 4
}

/** A long name loses its end, but not its ending. */
function shortened(name: string): string {
  const ending = /\.[a-z\d]{1,8}$/i.exec(name)?.[0] ?? ''
  let room = LONGEST_BYTES - ending.length
  let kept = ''
  for (const character of name.slice(0, name.length - ending.length)) {
    room -= bytesOf(character)
    if (room < 0) break
    kept += character
  }
  return kept + ending
}

/** Names come from other people: only the last part of a path, and nothing that turns or hides its ending. */
export function safeFileName(name: string, kind: string): string {
  const last = name.split(/[/\\]/).at(-1) ?? ''
  const plain = last.replace(/[\p{Cc}\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/gu, '')
  return shortened(plain.replace(/^[\s.]+/, '').trim()) || `tavik-${kind}`
}
