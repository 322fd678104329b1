import { io } from 'socket.io-client'
import { getDeviceId } from '@/core/device/deviceId'
import { SERVER_URL } from '@/core/service/serviceAddress'
import type { AppSocket } from '@/core/service/socket'
import { storedSession } from '@/core/session/heldAccounts'

/** A connection for one errand, where the app is closed or shows another account; null without a session. */
export function openLine(account: number | null): AppSocket | null {
  const session = storedSession(account)
  if (!session) return null
  const auth = { token: session.token, deviceId: getDeviceId(), away: true }
  return io(SERVER_URL, { transports: ['websocket'], forceNew: true, auth })
}
