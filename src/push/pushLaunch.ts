import { useEffect } from 'react'
import { switchForNotification } from '@/accounts/accountSwitching'
import { booted } from '@/accounts/booted'
import { expectRing } from '@/calls/ringing/ringing'
import { launchPlan } from '@/core/session/accountIndex'
import { takeLaunchAction } from '@/platform/notices/launchActions'
import { type LaunchAction, launchRoute, type LaunchTarget, parseLaunchAction } from './launchRules'
import { activeUserId, heldAccounts, pushUserId } from './pushAccounts'

const SETTLE_MS = 60

type Navigate = (route: ReturnType<typeof launchRoute>) => void

/** null while the main screens do not show. */
let navigate: Navigate | null = null
let pending: { target: LaunchTarget; account: number } | null = null
let opened = false
let chain: Promise<void> = Promise.resolve()

/** Whether a notice opened the app in this run. */
export function openedFromNotification(): boolean {
  return opened
}

/** Opens the screen that a notice asked for, as soon as its account is in front and can be seen. */
export function openPendingTarget(): void {
  const userId = pushUserId()
  if (!pending || !navigate || !userId) return
  const { target, account } = pending
  pending = null
  if (account && account !== userId) return
  try {
    navigate(launchRoute(target))
  } catch {
    // The user is in the app, one screen short.
  }
}

export function setNavigation(push: Navigate | null): void {
  navigate = push
}

/** Called with whether the main screens show. */
export function usePushNavigation(ready: boolean, push: Navigate): void {
  useEffect(() => {
    if (!ready) return
    setNavigation(push)
    const timer = setTimeout(openPendingTarget, SETTLE_MS)
    return () => {
      clearTimeout(timer)
      setNavigation(null)
    }
  }, [ready, push])
}

async function handle({ action, conversationId, account: named }: LaunchAction): Promise<void> {
  await booted()
  const active = activeUserId()
  const held = heldAccounts().map(({ user }) => user.id)
  const plan = launchPlan(named, active || null, held)
  if (plan.kind === 'drop') return
  if (plan.kind === 'switch' && !(await switchForNotification(plan.to, action === 'answer'))) return
  const account = plan.kind === 'switch' ? plan.to : active

  const open = (target: LaunchTarget) => {
    pending = { target, account }
    openPendingTarget()
  }
  if (action === 'contacts') open({ kind: 'contacts' })
  else if (action === 'chat') open({ kind: 'chat', cid: conversationId })
  else expectRing(conversationId, action === 'answer', () => open({ kind: 'chat', cid: conversationId }))
}

/** Takes what a tapped notice asks for; several are handled one after another. */
export function takeLaunch(): void {
  const action = parseLaunchAction(takeLaunchAction())
  if (!action) return
  opened = true
  chain = chain.then(() => handle(action)).catch(() => {})
}
