import { readId } from '@/core/unknownValues'

/** What a tapped notice, or one of its buttons, asks for. */
export interface LaunchAction {
  action: 'answer' | 'open' | 'chat' | 'contacts'
  /** 0 for the contacts. */
  conversationId: number
  /** The account that the notice was for. */
  account?: number
}

export type LaunchTarget = { kind: 'chat'; cid: number } | { kind: 'contacts' }

const ACTIONS: readonly unknown[] = ['answer', 'open', 'chat', 'contacts']

export function parseLaunchAction(value: unknown): LaunchAction | null {
  if (typeof value !== 'object' || value === null) return null
  const { action, conversationId, account } = value as Record<string, unknown>
  if (!ACTIONS.includes(action)) return null
  const known = action as LaunchAction['action']
  const id = known === 'contacts' ? 0 : readId(conversationId)
  if (known !== 'contacts' && !id) return null
  const owner = readId(account)
  return { action: known, conversationId: id, ...(owner > 0 && { account: owner }) }
}

export function launchRoute(target: LaunchTarget) {
  if (target.kind === 'contacts') return { pathname: '/contacts' } as const
  return { pathname: '/chat/[id]', params: { id: String(target.cid) } } as const
}
