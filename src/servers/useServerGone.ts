import { useChannels } from '@/messaging/channels/channelsStore'
import { goHome } from '@/ui/homeTab'
import { useWhenInFront } from '@/ui/useWhenInFront'

const toServers = () => goHome('channels')

/** Leads home from the screen of a server that the user has lost or that is none, as soon as it is in front. */
export function useServerGone(serverId: number): boolean {
  const gone = useChannels(({ removed }) => serverId === 0 || serverId in removed)
  useWhenInFront(gone, toServers)
  return gone
}
