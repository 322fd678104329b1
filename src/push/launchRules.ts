import { readId, recordOrNull } from '@/core/unknownValues'

const ACTIONS = ['answer', 'open', 'chat', 'contacts'] as const

/** What a tapped notice, or one of its buttons, asks for. */
export interface LaunchAction {
  action: (typeof ACTIONS)[number]
  /** 0 for the contacts. */
  conversationId: number
  /** The account that the notice was for. */
  account?: number
}

export type LaunchTarget = { kind: 'chat'; cid: number } | { kind: 'contacts' }

export function parseLaunchAction(value: unknown): LaunchAction | null {
  const asked = recordOrNull(value)
  const action = ACTIONS.find((known) => known === asked?.action)
  if (!action) return null
  const id = action === 'contacts' ? 0 : readId(asked?.conversationId)
  if (action !== 'contacts' && !id) return null
  const owner = readId(asked?.account)
  return { action, conversationId: id, ...(owner > 0 && { account: owner }) }
}

export function launchRoute(target: LaunchTarget) {
  if (target.kind === 'contacts') return { pathname: '/contacts' } as const
  return { pathname: '/chat/[id]', params: { id: String(target.cid) } } as const
}
