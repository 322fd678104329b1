import { useEffect } from 'react'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useServerGone } from '@/servers/useServerGone'

/** Keeps the channel's server up to date while a screen shows the channel. True once the user has lost it. */
export function useChannelServer(serverId: number): boolean {
  const isGone = useServerGone(serverId)
  const isMissing = useChannels(({ details }) => !(serverId in details)) && !isGone
  useEffect(() => useChannels.getState().watchServer(serverId), [serverId])
  useEffect(() => {
    if (isMissing) void useChannels.getState().loadServer(serverId)
  }, [serverId, isMissing])
  return isGone
}
