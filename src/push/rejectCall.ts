import type { ClientToServerEvents } from '@/core/protocol'
import { emit } from '@/core/service/socket'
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
  const event: Parameters<ClientToServerEvents['call:reject']> = [{ conversationId }]
  if (account === front && emit('call:reject', ...event)) return
  const line = openLine(account)
  if (!line) return
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, PATIENCE_MS)
    // Behind it the client has sent what waited, and closing lets that out.
    line.emit('call:reject', ...event).once('connect', () => {
      clearTimeout(timer)
      resolve()
    })
  })
  line.disconnect()
}
