import type { ClientToServerEvents } from '@/core/protocol'
import { getSocket } from '@/core/service/socket'

/** What a lost connection holds back goes out when it returns. */
export function signal<Event extends keyof ClientToServerEvents>(
  event: Event,
  ...payload: Parameters<ClientToServerEvents[Event]>
): void {
  getSocket()?.emit(event, ...payload)
}
