import { setCallUser, useCall } from '@/calls/callStore'
import type { User } from '@/core/protocol'
import { networkError } from '@/core/service/apiError'
import type { SocketHandlers } from '@/core/service/socket'
import { gateOf } from '@/core/session/accountGate'
import {
  accountName,
  AccountsFullError,
  canAddAccount,
  MAX_ACCOUNTS,
  mostRecent,
} from '@/core/session/accountIndex'
import { bringToFront, getAuthToken } from '@/core/session/accountTokens'
import {
  accountIndex,
  loadSession,
  removeStoredAccount,
  saveSession,
  setActiveAccount,
  storedSession,
  updateStoredSession,
} from '@/core/session/heldAccounts'
import { pushBeforeSignOut } from '@/core/session/pushHooks'
import { isPasswordSent } from '@/core/session/sentPassword'
import { newSession } from '@/core/session/sessionGuard'
import { holdCover } from '@/core/session/switchCover'
import { holdTempPassword } from '@/core/session/tempPassword'
import { type AccountSummary, summaryOf, useAccounts } from '@/core/session/useAccounts'
import { readUser } from '@/core/session/userRecord'
import { t } from '@/i18n/text'
import { toast } from '@/ui/toast/toast'
import { ignore, type ChatCore } from './chatCore'
import { emptyChatState, type ChatActions } from './chatState'
import { writeOutboxText } from './outboxFile'

/** So long after a switch a revoked sign-out leads back to the account that was left. */
export const SWITCH_BACK_MS = 30_000
const FRAMES_MS = 120
/** After this nothing shows through the cover any more. */
const COVER_MS = 120

const { activeConversationId: _focus, socketConnected: _connected, ...emptyChats } = emptyChatState

interface Parts {
  /** The chat store's own, ahead of all others. */
  handlers: SocketHandlers
  /** Gives up what was loaded and what is under way. */
  forgetSession: () => void
  /** Asks again for what the open screens still wait for. */
  resume: () => void
}

type SessionAction =
  | 'bootstrap'
  | 'login'
  | 'completeSignIn'
  | 'applyUser'
  | 'goOnline'
  | 'logout'
  | 'switchAccount'
  | 'beginAddAccount'
  | 'removeAccount'

export function resetCallState(): void {
  useCall.getState().hangUp()
  useCall.setState({ incoming: null, ongoing: {}, muted: false, deafened: false, notice: null })
}

/**
 * The steps from one account to another. Who is in front is noted in several places, each for those who may not
 * ask the others: the chat store, the tokens that requests speak with, the stored index with this window's note,
 * the outbox and the calls. `signIn` and `leaveSession` change them together, and begin with `newSession`, which
 * makes void what is under way.
 */
export function createSession(core: ChatCore, parts: Parts): Pick<ChatActions, SessionAction> {
  const { env, get, set } = core
  let chain: Promise<unknown> = Promise.resolve()
  let lastSwitch: { from: number; at: number } | null = null

  /** Account steps never overlap; one that fails does not stop the next. */
  function inTurn<Result>(step: () => Promise<Result>): Promise<Result> {
    const turn = chain.then(step)
    chain = turn.catch(ignore)
    return turn
  }

  /** Lets the screens of the account that was left go before those of the next one come. */
  function waitFrames(): Promise<void> {
    return new Promise((resolve) => {
      env.after(FRAMES_MS, resolve)
      globalThis.requestAnimationFrame?.(() => requestAnimationFrame(() => resolve()))
    })
  }

  /** Done when nobody can see any more that the screens are emptied. */
  function coverScreens(to: AccountSummary | null): Promise<void> {
    holdCover(to, here())
    return new Promise((resolve) => env.after(COVER_MS, resolve))
  }

  const signedInUser = () => (get().status === 'signedIn' ? get().user : null)
  const here = () => ({ status: get().status, userId: get().user?.id ?? null })

  function signIn(user: User): void {
    newSession()
    useAccounts.setState({ returnTo: null, prefill: null })
    bringToFront(user.id)
    setCallUser(user)
    core.outbox.open(user.id)
    const isSameUser = get().user?.id === user.id
    if (!isSameUser) parts.forgetSession()
    set({
      ...(!isSameUser && emptyChats),
      status: 'signedIn',
      user,
      // A load under way has just become void and will not take its mark back.
      loadingOlder: {},
    })
    get().goOnline()
    if (isSameUser) parts.resume()
  }

  function leaveSession(dropOutboxFile: boolean): void {
    newSession()
    resetCallState()
    setCallUser(null)
    env.disconnectSocket()
    bringToFront(null)
    core.outbox.close(dropOutboxFile)
    parts.forgetSession()
    core.openCounts.clear()
  }

  /** `leave` ends the session that is still there. */
  async function enterKept(user: User, leave?: () => void): Promise<void> {
    const summary = summaryOf(user)
    useAccounts.setState({ switchingTo: summary })
    await coverScreens(summary)
    leave?.()
    useAccounts.setState({ returnTo: null, prefill: null })
    set({ ...emptyChatState, status: 'switching' })
    setActiveAccount(user.id).catch(ignore)
    await waitFrames()
    // It may have changed on the way, or have been signed out in another window.
    const held = storedSession(user.id)
    if (held) signIn(held.user)
    else showSignIn(null, user.username)
    useAccounts.setState({ switchingTo: null })
  }

  function showSignIn(returnTo: number | null, prefill: string | null): void {
    useAccounts.setState({ switchingTo: null, returnTo, prefill })
    set({ ...emptyChatState, status: 'signedOut' })
  }

  const bootstrap: ChatActions['bootstrap'] = async () => {
    // In a browser the root layout is made anew when the user goes back to before a reload.
    if (get().status !== 'booting') return
    const session = await loadSession().catch(() => null)
    if (session) signIn(session.user)
    else set({ status: 'signedOut' })
  }

  const login: ChatActions['login'] = async (identifier, password) => {
    const session = await env.api.login(identifier.trim(), password)
    await completeSignIn(session, password)
  }

  const completeSignIn: ChatActions['completeSignIn'] = async (reply, password) => {
    const { token } = reply
    const user = readUser(reply.user)
    if (!user || !token || typeof token !== 'string') throw networkError()
    // An account that could not be stored is signed in all the same.
    const saved = await saveSession({ token, user }).catch(() => 'ok' as const)
    if (saved === 'full') throw new AccountsFullError()
    holdTempPassword(user.mustChangePassword ? (password ?? null) : null)
    await inTurn(async () => {
      lastSwitch = null
      const inFront = signedInUser()
      if (!inFront || inFront.id === user.id) {
        signIn(user)
        return
      }
      await enterKept(user, () => leaveSession(false))
    })
  }

  const applyUser: ChatActions['applyUser'] = (user) => {
    if (signedInUser()?.id !== user.id) {
      if (storedSession(user.id)) updateStoredSession(user.id, { user }).catch(ignore)
      return
    }
    set({ user })
    setCallUser(user)
    saveSession({ user }).catch(ignore)
  }

  const goOnline: ChatActions['goOnline'] = () => {
    const user = signedInUser()
    if (!user || !getAuthToken() || gateOf(user)) return
    const socket = env.getSocket()
    if (!socket?.connected && !socket?.active) env.connectSocket(parts.handlers)
    get().fetchConversations().catch(ignore)
  }

  async function signOut(revoked: boolean): Promise<void> {
    const user = signedInUser()
    const token = getAuthToken()
    const backTo = lastSwitch && env.now() - lastSwitch.at < SWITCH_BACK_MS ? lastSwitch.from : null
    lastSwitch = null
    leaveSession(true)
    if (user || token) pushBeforeSignOut(token, user?.id ?? null)
    if (!user) {
      set({ ...emptyChatState, status: 'signedOut' })
      return
    }
    await removeStoredAccount(user.id).catch(ignore)
    if (revoked) {
      const newPassword = isPasswordSent(user.id) ? `${t('account.passwordSaved')} ` : ''
      toast(newPassword + t('accounts.signedOut', { name: accountName(user) }), '🔒')
    }

    const wayBack = revoked && storedSession(backTo) ? backTo : null
    const next = wayBack === null ? storedSession(mostRecent(accountIndex(), user.id)) : null
    if (next) await enterKept(next.user)
    else showSignIn(wayBack, revoked ? user.username : null)
  }

  const logout: ChatActions['logout'] = ({ revoked = false } = {}) => {
    const asked = signedInUser()
    return inTurn(async () => {
      if (signedInUser()?.id === asked?.id) await signOut(revoked)
    })
  }

  const switchAccount: ChatActions['switchAccount'] = (id) =>
    inTurn(async () => {
      const user = signedInUser()
      if (user?.id === id) return true
      const session = storedSession(id)
      if (!session) return false
      const from = user?.id ?? useAccounts.getState().returnTo
      await enterKept(session.user, () => leaveSession(false))
      lastSwitch = from && from !== id ? { from, at: env.now() } : null
      return true
    })

  const beginAddAccount: ChatActions['beginAddAccount'] = () =>
    inTurn(async () => {
      if (!canAddAccount(accountIndex())) {
        toast(t('accounts.full', { n: MAX_ACCOUNTS }))
        return false
      }
      const user = signedInUser()
      if (!user) return false
      await coverScreens(null)
      leaveSession(false)
      lastSwitch = null
      showSignIn(user.id, null)
      return true
    })

  const removeAccount: ChatActions['removeAccount'] = (id) =>
    inTurn(async () => {
      // Also when it has come to the front only while this waited for its turn.
      if (signedInUser()?.id === id) return signOut(false)
      const session = storedSession(id)
      if (!session) return
      pushBeforeSignOut(session.token, id)
      writeOutboxText(id, null)
      await removeStoredAccount(id).catch(ignore)
      if (useAccounts.getState().returnTo === id) useAccounts.setState({ returnTo: null })
    })

  return {
    bootstrap,
    login,
    completeSignIn,
    applyUser,
    goOnline,
    logout,
    switchAccount,
    beginAddAccount,
    removeAccount,
  }
}
