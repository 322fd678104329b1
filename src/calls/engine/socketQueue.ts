import type { AppSocket } from '@/core/service/socket'

/** What waits in this device to be sent. */
export function socketQueue(socket: AppSocket): { bytes: number; packets: number } {
  const { engine } = socket.io
  const transport = engine?.transport as { ws?: { bufferedAmount?: number } } | undefined
  return { bytes: transport?.ws?.bufferedAmount ?? 0, packets: engine?.writeBuffer.length ?? 0 }
}
