/** Names come from other people: only the last part of a path, and nothing that turns or hides its ending. */
export function safeFileName(name: string, kind: string): string {
  const last = name.split(/[/\\]/).at(-1) ?? ''
  const plain = last.replace(/[\p{Cc}\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/gu, '')
  return plain.replace(/^[\s.]+/, '').trim() || `tavik-${kind}`
}
