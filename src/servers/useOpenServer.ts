import { useEffect } from 'react'
import type { ServerDetail } from '@/core/protocol'
import { knownServer } from '@/messaging/channels/channelsState'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useHeld } from '@/ui/motion/usePresence'
import { useServerGone } from './useServerGone'

/** Loads a server and keeps it up to date for a screen that shows a part of it. True once the user has lost it. */
export function useOpenServer(serverId: number): boolean {
  const isGone = useServerGone(serverId)
  const isMissing = useChannels(({ details }) => !(serverId in details)) && !isGone
  useEffect(() => useChannels.getState().watchServer(serverId), [serverId])
  useEffect(() => {
    if (isMissing) void useChannels.getState().loadServer(serverId)
  }, [serverId, isMissing])
  return isGone
}

/** The server as last known: a screen on its way out keeps showing what it showed. */
export function useServerDetail(serverId: number): ServerDetail | undefined {
  const detail = useChannels((state) => knownServer(state, serverId))
  return useHeld(detail, detail !== undefined)
}
