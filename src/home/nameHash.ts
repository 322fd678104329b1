/** The same whole number for the same text, for what is picked by a name. */
export function nameHash(text: string | null | undefined): number {
  let hash = 0
  for (const character of text ?? '') hash = (Math.imul(hash, 31) + (character.codePointAt(0) ?? 0)) >>> 0
  return hash
}
