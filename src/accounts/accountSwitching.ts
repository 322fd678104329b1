import { isInCall, useCall } from '@/calls/callStore'
import { pause } from '@/core/pause'
import { meWith } from '@/core/service/restClient'
import { serviceNow } from '@/core/serviceTime'
import { accountName, canAddAccount, MAX_ACCOUNTS, needsRenewal } from '@/core/session/accountIndex'
import {
  accountIndex,
  heldSessions,
  storedSession,
  type StoredSession,
  subscribeAccounts,
  updateStoredSession,
} from '@/core/session/heldAccounts'
import { setCoverPointSource } from '@/core/session/switchCover'
import { settleTokenChanges } from '@/core/session/tokenRenewals'
import { type AccountSummary, summaryOf, useAccounts } from '@/core/session/useAccounts'
import { userFromMe } from '@/core/session/userRecord'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { foreground } from '@/platform/device/foreground'
import { toast } from '@/ui/toast/toast'
import { booted } from './booted'

export const RENEW_EVERY_MS = 24 * 60 * 60 * 1000
const FIRST_RENEWAL_MS = 8000

setCoverPointSource(() => {
  const { status, user } = useChat.getState()
  return { status, userId: user?.id ?? null }
})

function sameSummary(one: AccountSummary, other: AccountSummary | undefined): boolean {
  const keys = ['id', 'username', 'displayName', 'avatar', 'status'] as const
  return other !== undefined && keys.every((key) => one[key] === other[key])
}

export function syncAccountList(): void {
  const list = heldSessions().map((session) => summaryOf(session.user))
  const shown = useAccounts.getState().list
  if (list.length === shown.length && list.every((account, place) => sameSummary(account, shown[place])))
    return
  useAccounts.setState({ list })
}

let answer: ((yes: boolean) => void) | null = null

export function answerAsk(yes: boolean): void {
  const resolve = answer
  answer = null
  useAccounts.setState({ ask: null })
  resolve?.(yes)
}

/** Whether the running call may end; a newer question takes the place of the open one. */
function callMayEnd(kind: 'switch' | 'add', id: number | null): Promise<boolean> {
  if (!isInCall(useCall.getState())) return Promise.resolve(true)
  answerAsk(false)
  return new Promise((resolve) => {
    answer = resolve
    useAccounts.setState({ ask: { kind, id } })
  })
}

export async function requestSwitch(id: number): Promise<boolean> {
  const { status, user } = useChat.getState()
  if (status === 'signedIn' && user?.id === id) return true
  if (!storedSession(id)) return false
  return (await callMayEnd('switch', id)) && useChat.getState().switchAccount(id)
}

export async function requestAddAccount(): Promise<boolean> {
  if (!canAddAccount(accountIndex())) {
    toast(t('accounts.full', { n: MAX_ACCOUNTS }))
    return false
  }
  return (await callMayEnd('add', null)) && useChat.getState().beginAddAccount()
}

/** Answering a call ends the running one anyway, so nothing is asked then. */
export function switchForNotification(id: number, answering: boolean): Promise<boolean> {
  return answering ? useChat.getState().switchAccount(id) : requestSwitch(id)
}

function isInFront(id: number): boolean {
  const { status, user } = useChat.getState()
  if (status !== 'signedIn' && status !== 'switching') return false
  return user?.id === id || useAccounts.getState().switchingTo?.id === id
}

async function renewToken({ token, user }: StoredSession, now: number): Promise<void> {
  const { id } = user
  if (isInFront(id) || !needsRenewal(token, now)) return
  const reply = await meWith(token, id)
  if (reply.refused) await settleTokenChanges(id)
  const held = storedSession(id)
  if (!held || isInFront(id)) return
  if (reply.data) await updateStoredSession(id, { user: userFromMe(held.user, reply.data) })
  if (!reply.refused || held.token !== token) return
  await useChat.getState().removeAccount(id)
  toast(t('accounts.signedOut', { name: accountName(held.user) }), '🔒')
}

let renewing = false
let renewedAt: number | null = null

/** Keeps the tokens of the accounts that are not in front from running out, at most once a day. */
export async function renewHeldTokens(now = serviceNow()): Promise<void> {
  const since = renewedAt === null ? Infinity : now - renewedAt
  if (renewing || (since >= 0 && since < RENEW_EVERY_MS)) return
  renewedAt = now
  renewing = true
  try {
    for (const session of heldSessions()) await renewToken(session, now)
  } catch {
    // The storage failed; the rest waits for the next pass.
  } finally {
    renewing = false
  }
}

let started = false

export function startAccountUpkeep(): void {
  if (started) return
  started = true
  subscribeAccounts(syncAccountList)
  foreground.listen((active) => {
    if (active && useChat.getState().status !== 'booting') void renewHeldTokens()
  })
  void booted()
    .then(() => pause(FIRST_RENEWAL_MS))
    .then(() => renewHeldTokens())
}
