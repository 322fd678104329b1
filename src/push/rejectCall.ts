import { io } from 'socket.io-client'
import { getDeviceId } from '@/core/device/deviceId'
import type { ClientToServerEvents } from '@/core/protocol'
import { SERVER_URL } from '@/core/service/serviceAddress'
import { emit } from '@/core/service/socket'
import { accountIndex, loadAccounts, storedSession } from '@/core/session/heldAccounts'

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
  const session = storedSession(account)
  if (!session) return
  const auth = { token: session.token, deviceId: getDeviceId(), away: true }
  const line = io(SERVER_URL, { transports: ['websocket'], forceNew: true, auth })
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
