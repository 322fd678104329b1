import type { ClientToServerEvents } from '@/core/protocol'
import { emit, endIfSilent } from '@/core/service/socket'

type Refusal = Parameters<ClientToServerEvents['call:reject']>[0]

/** No call rings for longer; a later refusal could only meet the next one. */
export const RING_MS = 45_000
/** A service that has said nothing by then has not heard it. */
const WAIT_MS = 5000

const calls = new Map<number, { refusal: Refusal; at: number }>()

/** The calls that the user has declined, until the service says that they ring no more. */
export const declinedCalls = {
  /** false without a connection; the next one tells the service. */
  add(refusal: Refusal): boolean {
    const declined = { refusal, at: Date.now() }
    calls.set(refusal.conversationId, declined)
    setTimeout(() => {
      if (calls.get(refusal.conversationId) === declined) endIfSilent(WAIT_MS / 2)
    }, WAIT_MS)
    return emit('call:reject', refusal)
  },

  has(conversationId: number): boolean {
    const declined = calls.get(conversationId)
    return declined !== undefined && Date.now() < declined.at + RING_MS
  },

  forget: (conversationId: number): boolean => calls.delete(conversationId),

  /** For a connection that begins. Gives the calls that may still ring. */
  tellAgain(): number[] {
    const declined = [...calls.values()].filter(({ refusal }) => declinedCalls.has(refusal.conversationId))
    for (const { refusal } of declined) emit('call:reject', refusal)
    return declined.map(({ refusal }) => refusal.conversationId)
  },

  clear: (): void => calls.clear(),
}
