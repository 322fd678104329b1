import { pause } from '@/core/pause'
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
import { gateOf } from '@/core/session/accountGate'
import { getAuthToken } from '@/core/session/accountTokens'
import { pushAuthTokenChanged } from '@/core/session/pushHooks'
import { sessionGuard } from '@/core/session/sessionGuard'
import { handshakeRefusal } from '@/core/session/signOutRules'
import { holdTempPassword } from '@/core/session/tempPassword'
import { settleTokenChanges } from '@/core/session/tokenRenewals'
import { t } from '@/i18n/text'
import { usePlayer } from '@/media/playerStore'
import { resetCallState } from '@/messaging/chats/chatSession'
import type { ChatState } from '@/messaging/chats/chatState'
import { useChat } from '@/messaging/chats/chatStore'
import { foreground } from '@/platform/device/foreground'
import { monotonicNow } from '@/platform/device/monotonic'
import { toast } from '@/ui/toast/toast'
import { rememberRoom } from '@/web-pages/gamesVisits'
import {
  forgetRefresh,
  patchAccount,
  refreshIfOld,
  refreshQuietly,
  requireGate,
  signedInUser,
} from './accountRecord'

/** Rechecks closer together than this wait longer each time. */
const RECHECK_QUIET_MS = 30_000

let rechecking: Promise<void> | null = null
let recheckLevel = 0
let recheckedAt = -Infinity

async function runRecheck(): Promise<void> {
  const now = monotonicNow()
  recheckLevel = now - recheckedAt < RECHECK_QUIET_MS ? recheckLevel + 1 : 0
  recheckedAt = now
  const wait = recheckLevel === 0 ? 400 + 600 * Math.random() : retryDelayMs(recheckLevel)
  await pause(wait)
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
  'user:statusSelf': ({ status }) => {
    const user = signedInUser()
    if (user && status) patchAccount(user.id, { status })
  },
  'account:username': ({ username }) => {
    const user = signedInUser()
    if (user && username && user.username !== username) patchAccount(user.id, { username })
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
  forgetRefresh()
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
  refreshIfOld()
  if (gateOf(signedInUser())) return
  const socket = getSocket()
  if (!socket) useChat.getState().goOnline()
  else if (!socket.connected && !socket.active) void recheckSession()
})
