import type { ContactFields, User } from '@/core/protocol'
import { api } from '@/core/service/api'
import {
  setAccountGateHandler,
  setTokenRenewedHandler,
  setUnauthorizedHandler,
} from '@/core/service/restClient'
import { retryDelayMs } from '@/core/service/retryDelay'
import {
  disconnectSocket,
  getSocket,
  handshakeToken,
  reconnectSocket,
  registerSocketHandlers,
} from '@/core/service/socket'
import { type GateCode, gateOf, withGate } from '@/core/session/accountGate'
import { getAuthToken } from '@/core/session/accountTokens'
import { pushAuthTokenChanged } from '@/core/session/pushHooks'
import { sessionGuard } from '@/core/session/sessionGuard'
import { storedSession, updateStoredSession } from '@/core/session/sessionStorage'
import { handshakeRefusal } from '@/core/session/signOutRules'
import { holdTempPassword } from '@/core/session/tempPassword'
import { settleTokenChanges } from '@/core/session/tokenRenewals'
import { profileFields, userFromMe, userWithContacts, validFields } from '@/core/session/userRecord'
import { t } from '@/i18n/text'
import { usePlayer } from '@/media/playerStore'
import { resetCallState } from '@/messaging/chats/chatSession'
import type { ChatState } from '@/messaging/chats/chatState'
import { useChat } from '@/messaging/chats/chatStore'
import { foreground } from '@/platform/device/foreground'
import { monotonicNow } from '@/platform/device/monotonic'
import { toast } from '@/ui/toast/toast'
import { rememberRoom } from '@/web-pages/webPageRules'

const REFRESH_AFTER_MS = 60_000
/** Rechecks closer together than this wait longer each time. */
const RECHECK_QUIET_MS = 30_000

let refreshing: Promise<void> | null = null
/** By the wall clock, as the other one may stand still while the device sleeps. */
let refreshedAt = -Infinity
/** Counts what changed the user's record apart from a refresh. */
let changes = 0
let rechecking: Promise<void> | null = null
let recheckLevel = 0
let recheckedAt = -Infinity

const ignore = () => {}

function signedInUser(): User | null {
  const { status, user } = useChat.getState()
  return status === 'signedIn' ? user : null
}

function applyChange(user: User): void {
  changes += 1
  useChat.getState().applyUser(user)
}

async function fetchMe(): Promise<void> {
  const isCurrent = sessionGuard()
  const before = changes
  const reply = await api.me()
  if (!isCurrent()) return
  // The answer may be from before the change, and would undo it.
  if (before !== changes) return fetchMe()
  refreshedAt = Date.now()
  const user = signedInUser()
  if (user && user.id === reply.id) useChat.getState().applyUser(userFromMe(user, reply))
}

/** Brings the user's own record up to date; joins a refresh under way. */
export function refreshMe(): Promise<void> {
  if (refreshing) return refreshing
  const running = fetchMe().finally(() => {
    if (refreshing === running) refreshing = null
  })
  refreshing = running
  return running
}

const refreshQuietly = () => refreshMe().catch(ignore)

async function runRecheck(): Promise<void> {
  const now = monotonicNow()
  recheckLevel = now - recheckedAt < RECHECK_QUIET_MS ? recheckLevel + 1 : 0
  recheckedAt = now
  const wait = recheckLevel === 0 ? 400 + 600 * Math.random() : retryDelayMs(recheckLevel)
  await new Promise((done) => setTimeout(done, wait))
  await settleTokenChanges()
  if (!signedInUser()) return
  // A refused session starts its sign-out here and leaves no token behind.
  await refreshQuietly()
  const user = signedInUser()
  if (!user || gateOf(user) || !getAuthToken()) return
  if (!reconnectSocket()) useChat.getState().goOnline()
}

/** Asks whether the session still stands, and connects again if so; joins a recheck under way. */
export function recheckSession(): Promise<void> {
  rechecking ??= runRecheck().finally(() => {
    rechecking = null
  })
  return rechecking
}

/** The token may have been renewed while the handshake with the old one was under way. */
async function sessionRefused(refusedToken: string | null): Promise<void> {
  const isCurrent = sessionGuard()
  await settleTokenChanges()
  if (!isCurrent() || !signedInUser()) return
  const token = getAuthToken()
  if (token && token !== refusedToken) reconnectSocket()
  else await useChat.getState().logout({ revoked: true })
}

/** Holds the account at the gate that the service named. */
export function requireGate(code: GateCode): void {
  const user = signedInUser()
  if (!user) return
  changes += 1
  const held = withGate(user, code)
  if (held !== user) useChat.getState().applyUser(held)
  void refreshQuietly()
}

setUnauthorizedHandler(() => void useChat.getState().logout({ revoked: true }))

setAccountGateHandler(requireGate)

setTokenRenewedHandler(pushAuthTokenChanged)

registerSocketHandlers({
  'session:revoked': () => void recheckSession(),
  disconnect: (reason) => {
    if (reason === 'io server disconnect') void recheckSession()
  },
  connect_error: (error) => {
    const refusal = handshakeRefusal(error.message)
    if (refusal.kind === 'auth') void sessionRefused(handshakeToken())
    if (refusal.kind === 'gate') requireGate(refusal.code)
  },
  'account:username': ({ username }) => {
    const user = signedInUser()
    if (user && username && user.username !== username) applyChange({ ...user, username })
  },
  'account:banned': () => {
    if (!signedInUser()) return
    toast(t('session.banned'))
    void useChat.getState().logout()
  },
})

function gateChanged(now: ChatState, before: ChatState): void {
  const gate = gateOf(now.user)
  const gateBefore = gateOf(before.user)
  if (gate && !gateBefore) {
    resetCallState()
    usePlayer.getState().stop()
    disconnectSocket()
    useChat.setState({ socketConnected: false })
  }
  if (!gate && gateBefore) useChat.getState().goOnline()
}

function sessionEnded(): void {
  holdTempPassword(null)
  rememberRoom(null)
  refreshing = null
  refreshedAt = -Infinity
  recheckLevel = 0
}

useChat.subscribe((now, before) => {
  const isIn = now.status === 'signedIn'
  const wasIn = before.status === 'signedIn'
  if (isIn && wasIn) gateChanged(now, before)
  else if (isIn) void refreshQuietly()
  else if (wasIn) sessionEnded()
})

foreground.listen((active) => {
  if (!active || !signedInUser()) return
  if (Math.abs(Date.now() - refreshedAt) >= REFRESH_AFTER_MS) void refreshQuietly()
  if (gateOf(signedInUser())) return
  const socket = getSocket()
  if (!socket) useChat.getState().goOnline()
  else if (!socket.connected && !socket.active) void recheckSession()
})

interface Target {
  user: User
  isFront: boolean
}

/** A reply may come after a switch of accounts: it belongs to the one that asked. */
function targetOf(id: number | undefined): Target | null {
  const front = signedInUser()
  if (front && (id === undefined || id === front.id)) return { user: front, isFront: true }
  const held = id === undefined ? null : storedSession(id)
  return held && { user: held.user, isFront: false }
}

/** In front the token has come already by the way of every renewal. */
function applyTo({ isFront }: Target, user: User, token: unknown): void {
  if (isFront) {
    applyChange(user)
    return
  }
  const renewed = typeof token === 'string' && token ? { token } : {}
  updateStoredSession(user.id, { ...renewed, user }).catch(ignore)
}

export function contactsChanged(reply: Partial<ContactFields>, id?: number): void {
  const target = targetOf(id)
  if (target) applyTo(target, userWithContacts(target.user, reply), null)
}

/** Changes fields of an account's own record, wherever that account is by now. */
export function patchAccount(id: number, fields: Partial<User>): void {
  const target = targetOf(id)
  if (target) applyTo(target, { ...target.user, ...fields }, null)
}

export function passwordChanged(reply: Partial<User> & { token?: string }, id?: number): void {
  const target = targetOf(id)
  if (!target) return
  const { user } = target
  applyTo(target, { ...user, ...profileFields(reply), id: user.id, mustChangePassword: false }, reply.token)
}

export function usernameChanged(
  reply: { user?: Partial<Pick<User, 'id' | 'username'>>; token?: string },
  id?: number,
): void {
  const target = targetOf(id)
  const changed = validFields(reply.user ?? {})
  if (!target || !changed.username || (changed.id && changed.id !== target.user.id)) return
  applyTo(target, { ...target.user, username: changed.username }, reply.token)
}
