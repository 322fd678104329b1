import { deviceTrustNote, deviceTrustNotes, rememberDeviceTrust } from '@/core/device/deviceTrust'
import { pause } from '@/core/pause'
import type { User } from '@/core/protocol'
import type { GateCode } from '@/core/session/accountGate'
import { accountInFront, getAuthToken, renewToken, tokenOf } from '@/core/session/accountTokens'
import { endOfSession, forThisSession } from '@/core/session/sessionGuard'
import { replyRefusal } from '@/core/session/signOutRules'
import { noteRenewal, settleTokenChanges } from '@/core/session/tokenRenewals'
import { recordOrNull } from '@/core/unknownValues'
import { ApiError, networkError } from './apiError'
import { exchange, type HttpReply, type Method } from './http'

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
/** These end the session before their answer comes; until then nobody may call it a sign-out from elsewhere. */
const REMOVAL_PATHS = new Set(['/auth/account/disable', '/auth/account/delete'])
/** Changes nothing, however often it is asked. A renewed token ends the one before. */
const isQuestion = (method: Method, path: string) => method === 'GET' && !ME_PATHS.has(path)
/** What the service did for an account is news for that account, in front or not. */
const isOfAccount = (method: Method, path: string) => path.startsWith('/auth/') && !isQuestion(method, path)

let onUnauthorized: (() => void) | null = null
let onAccountGate: ((code: GateCode) => void) | null = null
let onTokenRenewed: (() => void) | null = null

/** Called when the service refuses the current token. */
export function setUnauthorizedHandler(handler: () => void): void {
  onUnauthorized = handler
}

export function setAccountGateHandler(handler: (code: GateCode) => void): void {
  onAccountGate = handler
}

/** Called with each new token of the account in front. */
export function setTokenRenewedHandler(handler: () => void): void {
  onTokenRenewed = handler
}

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

/** The user that a reply is about. */
function ownerOf(reply: Record<string, unknown>): number | null {
  return Number(recordOrNull(reply.user)?.id ?? reply.id) || null
}

function errorOf({ status, body }: HttpReply): ApiError {
  const fields = recordOrNull(body)
  const message = isText(fields?.error) ? fields.error : `HTTP ${status}`
  const code = typeof fields?.code === 'string' ? fields.code : null
  const retryAfterS = Number(fields?.retryAfterS)
  return new ApiError(message, status, code, retryAfterS > 0 ? retryAfterS : null, body)
}

const bearer = (token: string | undefined): Record<string, string> =>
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

interface Asker {
  /** In front or not. */
  userId: number
  token: string
  /** Its new token counts even when another answer has renewed the token meanwhile. */
  changesToken?: boolean
}

/** Acts on a refusal only while the refused token is still the one in use. */
async function tellRefusal(reply: HttpReply, { userId, token }: Asker): Promise<void> {
  const refusal = replyRefusal(reply)
  if (refusal.kind === 'auth') await settleTokenChanges(userId)
  if (getAuthToken() !== token) return
  if (refusal.kind === 'auth') onUnauthorized?.()
  if (refusal.kind === 'gate') onAccountGate?.(refusal.code)
}

/** A new token goes to the account that asked, in front or not. */
async function adoptToken(reply: Record<string, unknown>, asker: Asker): Promise<void> {
  if (!isText(reply.token)) return
  const { userId, token, changesToken = false } = asker
  const isOwn = ownerOf(reply) === userId
  const isNew = await renewToken(userId, changesToken && isOwn ? null : token, reply.token)
  if (isNew && accountInFront() === userId) onTokenRenewed?.()
}

/** The answer of the service, once what it renews is in use. */
async function ask(method: Method, path: string, body: unknown, asker: Asker | null): Promise<HttpReply> {
  const isMe = ME_PATHS.has(path)
  const device = asker && isMe ? await deviceHeader(asker.userId) : {}
  const reply = await exchange(method, path, {
    headers: { ...bearer(asker?.token), ...device },
    // With nothing to wait for, a request leaves before the screens that asked for it are drawn.
    body: SIGN_IN_PATHS.has(path) ? await withTrustNotes(body) : body,
    timeoutMs: TIMEOUT_MS,
    until: isQuestion(method, path) ? endOfSession() : undefined,
  })
  const fields = reply.ok ? recordOrNull(reply.body) : null
  if (fields) {
    void rememberDeviceTrust(ownerOf(fields) ?? (isMe && asker ? asker.userId : null), fields.deviceTrust)
    if (isMe && asker) await adoptToken(fields, asker)
  }
  return reply
}

async function send(method: Method, path: string, body: unknown, asker: Asker | null): Promise<unknown> {
  const asking = ask(method, path, body, asker)
  if (asker && (ME_PATHS.has(path) || REMOVAL_PATHS.has(path))) noteRenewal(asker.userId, asking)
  const reply = await asking
  if (!reply.ok) {
    if (asker) await tellRefusal(reply, asker)
    const token = asker && tokenOf(asker.userId)
    // It left before another answer renewed the token, and the old one has ended on its way: nothing was done.
    if (reply.status === 401 && token && token !== asker.token)
      return send(method, path, body, { ...asker, token })
    throw errorOf(reply)
  }
  if (reply.garbled) throw networkError()
  return reply.body
}

export type SendOptions = Partial<Omit<Asker, 'token'>>

/**
 * Sends a request, for the account in front unless told otherwise, and gives the parsed answer, null for an empty
 * one. When the session ends before it, the request fails with `SessionOver`, unless it did something for the
 * account itself.
 */
export function sendOp(
  method: Method,
  path: string,
  body?: unknown,
  { userId = accountInFront() ?? 0, changesToken }: SendOptions = {},
): Promise<unknown> {
  const token = tokenOf(userId)
  const sending = send(method, path, body, token ? { userId, token, changesToken } : null)
  return isOfAccount(method, path) ? sending : forThisSession(sending)
}

interface MeReply {
  /** 0 when no answer came. */
  status: number
  refused: boolean
  data: (Partial<User> & { token?: string }) | null
}

async function askMe(token: string, userId: number): Promise<MeReply> {
  const headers = { ...bearer(token), ...(await deviceHeader(userId)) }
  const reply = await exchange('GET', '/auth/me', { headers, timeoutMs: TIMEOUT_MS })
  const data = reply.ok ? recordOrNull(reply.body) : null
  if (data) {
    void rememberDeviceTrust(userId, data.deviceTrust)
    await adoptToken(data, { userId, token })
  }
  return { status: reply.status, refused: replyRefusal(reply).kind === 'auth', data }
}

/**
 * Asks with the token of an account that is not in front. Never rejects, and waits no longer than told; a new token
 * that comes later is taken all the same, as it has ended the old one.
 */
export async function meWith(token: string, userId: number, timeoutMs = 12_000): Promise<MeReply> {
  const asking = askMe(token, userId)
  noteRenewal(userId, asking)
  const silence: MeReply = { status: 0, refused: false, data: null }
  return Promise.race([asking.catch(() => silence), pause(timeoutMs).then(() => silence)])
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
