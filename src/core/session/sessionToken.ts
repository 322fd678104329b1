import { base64UrlDecode } from '@/core/device/deviceRules'
import { parseJson, recordOrNull } from '@/core/unknownValues'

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
