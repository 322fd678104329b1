import { base64UrlDecode } from './deviceRules'

/** What the service wrote into a session token; null when it cannot be read. */
export function tokenClaims(token: unknown): Record<string, unknown> | null {
  const payload = typeof token === 'string' ? token.split('.')[1] : undefined
  const text = payload === undefined ? null : base64UrlDecode(payload)
  try {
    const claims: unknown = JSON.parse(text ?? 'null')
    return typeof claims === 'object' && claims !== null && !Array.isArray(claims)
      ? (claims as Record<string, unknown>)
      : null
  } catch {
    return null
  }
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
