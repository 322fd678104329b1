import { declinedCalls } from '@/calls/declinedCalls'
import { accountIndex, loadAccounts } from '@/core/session/heldAccounts'
import { openLine } from './ownLine'

/** The phone lets a program without a screen run for no longer. */
const PATIENCE_MS = 20_000

/**
 * Tells the caller that the user declines. Where the app is closed, or shows another account, a connection is
 * opened for it alone.
 */
export async function rejectCall(conversationId: number, of: number): Promise<void> {
  await loadAccounts()
  const front = accountIndex().active
  const account = of || front
  if (account === front && declinedCalls.add({ conversationId })) return
  const line = openLine(account)
  if (!line) return
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, PATIENCE_MS)
    // Behind it the client has sent what waited, and closing lets that out.
    line.emit('call:reject', { conversationId }).once('connect', () => {
      clearTimeout(timer)
      // The next call there may ring at once.
      declinedCalls.forget(conversationId)
      resolve()
    })
  })
  line.disconnect()
}
