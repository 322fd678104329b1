import { isGateCode, type GateCode } from './accountGate'
import { ApiError, BANNED_TEXT, networkError } from './apiError'
import { deviceTrustNote, deviceTrustNotes, rememberDeviceTrust } from './deviceTrust'
import { exchange, type HttpReply, type Method } from './http'
import type { User } from './protocol'
import { recordOrNull } from './unknownValues'

const TIMEOUT_MS = 30_000

/** The service recognises a known device by the notes sent along. */
const SIGN_IN_PATHS = new Set([
  '/auth/login',
  '/auth/login/code',
  '/auth/login/code/verify',
  '/auth/phone/start',
  '/auth/phone/verify',
  '/auth/phone/link',
  '/auth/2fa/login',
  '/auth/register',
  '/auth/account/reactivate',
  '/auth/account/restore',
])
/** Their answers may renew the token. */
const ME_PATHS = new Set(['/auth/me', '/auth/profile', '/auth/logout-all', '/auth/username'])

let authToken: string | null = null
let authUserId: number | null = null
let onUnauthorized: (() => void) | null = null
let onAccountGate: ((code: GateCode) => void) | null = null
let onTokenRenewed: ((token: string) => void) | null = null
/** Requests under way whose answers may bring a new token; the old one may have ended already. */
const renewals = new Set<Promise<void>>()

export function setAuthToken(token: string | null, userId?: number): void {
  authToken = token || null
  if (!authToken) authUserId = null
  else if (userId !== undefined) authUserId = userId
}

export const getAuthToken = (): string | null => authToken

/** Called when the service refuses the current token. */
export function setUnauthorizedHandler(handler: () => void): void {
  onUnauthorized = handler
}

export function setAccountGateHandler(handler: (code: GateCode) => void): void {
  onAccountGate = handler
}

export function setTokenRenewedHandler(handler: (token: string) => void): void {
  onTokenRenewed = handler
}

/** Resolves once no request under way can still change the token. Never rejects. */
export async function settleTokenChanges(): Promise<void> {
  await Promise.all(renewals)
}

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

/** The user that a reply is about. */
function ownerOf(reply: Record<string, unknown>): number | null {
  return Number(recordOrNull(reply.user)?.id ?? reply.id) || null
}

/** A page in place of an answer comes from a proxy on the way, which knows nothing of the session. */
const isRefusedSession = ({ status, body, garbled }: HttpReply) =>
  (status === 401 && !garbled) || (status === 403 && recordOrNull(body)?.error === BANNED_TEXT)

function errorOf({ status, body }: HttpReply): ApiError {
  const fields = recordOrNull(body)
  const message = isText(fields?.error) ? fields.error : `HTTP ${status}`
  const code = typeof fields?.code === 'string' ? fields.code : null
  const retryAfterS = Number(fields?.retryAfterS)
  return new ApiError(message, status, code, retryAfterS > 0 ? retryAfterS : null, body)
}

const bearer = (token: string | null): Record<string, string> =>
  token ? { Authorization: `Bearer ${token}` } : {}

async function deviceHeader(userId: number | null): Promise<Record<string, string>> {
  const note = await deviceTrustNote(userId)
  return note ? { 'X-Tavik-Device': note } : {}
}

async function withTrustNotes(body: unknown): Promise<unknown> {
  const fields = recordOrNull(body)
  const notes = fields ? await deviceTrustNotes() : []
  return notes.length > 0 ? { ...fields, deviceTrust: notes } : body
}

/** Acts on a refusal only while the refused token is still the one in use. */
async function tellRefusal(reply: HttpReply, token: string): Promise<void> {
  if (isRefusedSession(reply)) {
    await settleTokenChanges()
    if (authToken === token) onUnauthorized?.()
    return
  }
  const code = recordOrNull(reply.body)?.code
  if (reply.status === 403 && isGateCode(code) && authToken === token) onAccountGate?.(code)
}

function adoptToken(reply: Record<string, unknown>, token: string, changesToken: boolean): void {
  if (!isText(reply.token) || !authToken) return
  // Another answer may have renewed the token while the password was being saved.
  const sameUser = Number(reply.id ?? recordOrNull(reply.user)?.id) === authUserId
  if (authToken !== token && !(changesToken && sameUser)) return
  authToken = reply.token
  onTokenRenewed?.(reply.token)
}

/** The answer of the service, once what it renews is in use. */
async function ask(method: Method, path: string, body: unknown, changesToken: boolean): Promise<HttpReply> {
  const token = authToken
  const userId = authUserId
  const isMe = ME_PATHS.has(path)
  const device = token && isMe ? await deviceHeader(userId) : {}
  const reply = await exchange(method, path, {
    headers: { ...bearer(token), ...device },
    // With nothing to wait for, a request leaves before the screens that asked for it are drawn.
    body: SIGN_IN_PATHS.has(path) ? await withTrustNotes(body) : body,
    timeoutMs: TIMEOUT_MS,
  })
  const fields = reply.ok ? recordOrNull(reply.body) : null
  if (fields) {
    void rememberDeviceTrust(ownerOf(fields) ?? (isMe ? userId : null), fields.deviceTrust)
    if (isMe && token) adoptToken(fields, token, changesToken)
  }
  return reply
}

function noteRenewal(asking: Promise<HttpReply>): void {
  const settled: Promise<void> = asking.then(
    () => void renewals.delete(settled),
    () => void renewals.delete(settled),
  )
  renewals.add(settled)
}

/**
 * Sends a request for the account in front and gives the parsed answer, null for an empty one.
 * `changesToken`: its new token counts even when another answer has renewed the token meanwhile.
 */
export async function sendOp(
  method: Method,
  path: string,
  body?: unknown,
  { changesToken = false }: { changesToken?: boolean } = {},
): Promise<unknown> {
  const token = authToken
  const asking = ask(method, path, body, changesToken)
  if (token && ME_PATHS.has(path)) noteRenewal(asking)
  const reply = await asking
  if (!reply.ok) {
    if (token) await tellRefusal(reply, token)
    throw errorOf(reply)
  }
  if (reply.garbled) throw networkError()
  return reply.body
}

export interface MeReply {
  /** 0 when no answer came. */
  status: number
  refused: boolean
  data: (Partial<User> & { token?: string }) | null
}

/** Asks with the token of an account that is not in front. Never rejects. */
export async function meWith(token: string, userId: number, timeoutMs = 12_000): Promise<MeReply> {
  try {
    const headers = { ...bearer(token), ...(await deviceHeader(userId)) }
    const reply = await exchange('GET', '/auth/me', { headers, timeoutMs })
    const data = reply.ok ? recordOrNull(reply.body) : null
    if (data) void rememberDeviceTrust(userId, data.deviceTrust)
    return { status: reply.status, refused: isRefusedSession(reply), data }
  } catch {
    return { status: 0, refused: false, data: null }
  }
}

/** Sets the password of a fresh session before it is entered; the answer may carry its new token. */
export async function passwordWithToken(
  token: string,
  userId: number,
  newPassword: string,
  timeoutMs = 15_000,
): Promise<Partial<User> & { token?: string }> {
  const headers = { ...bearer(token), ...(await deviceHeader(userId)) }
  const reply = await exchange('PUT', '/auth/profile', { headers, body: { newPassword }, timeoutMs })
  if (!reply.ok) throw errorOf(reply)
  if (reply.garbled) throw networkError()
  const fields = recordOrNull(reply.body) ?? {}
  void rememberDeviceTrust(userId, fields.deviceTrust)
  return fields
}

/** Ends a fresh session that was given up before it was entered. Never rejects. */
export async function endSessionWith(token: string, timeoutMs = 8000): Promise<void> {
  await exchange('POST', '/auth/logout', { headers: bearer(token), timeoutMs }).catch(() => {})
}
