import { parseJson, recordOrNull } from '@/core/unknownValues'

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_'

function utf8Text(bytes: number[]): string {
  try {
    return decodeURIComponent(bytes.map((byte) => `%${byte.toString(16).padStart(2, '0')}`).join(''))
  } catch {
    return String.fromCharCode(...bytes)
  }
}

/** Reads plain Base64 too. null for any other character. */
function base64UrlDecode(text: string): string | null {
  const bytes: number[] = []
  let held = 0
  let bits = 0
  for (const character of text.replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')) {
    const index = ALPHABET.indexOf(character)
    if (index < 0) return null
    held = ((held << 6) | index) & 0xffff
    bits += 6
    if (bits < 8) continue
    bits -= 8
    bytes.push((held >> bits) & 0xff)
  }
  return utf8Text(bytes)
}

/** What the service wrote into a session token; null when it cannot be read. */
export function tokenClaims(token: unknown): Record<string, unknown> | null {
  const payload = typeof token === 'string' ? token.split('.')[1] : undefined
  return payload ? recordOrNull(parseJson(base64UrlDecode(payload))) : null
}

/** Epoch ms, null when the token does not tell. */
export function tokenIssuedAt(token: unknown): number | null {
  const issued = Number(tokenClaims(token)?.iat)
  return Number.isFinite(issued) && issued > 0 ? issued * 1000 : null
}

/** Rises when the service ends older sessions; -1 when the token does not tell. */
export function tokenVersionOf(token: unknown): number {
  const claims = tokenClaims(token)
  return claims ? Number(claims.tv) || 0 : -1
}
