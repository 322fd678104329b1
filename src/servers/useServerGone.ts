import { useFocusEffect } from 'expo-router'
import { useCallback } from 'react'
import { useChannels } from '@/messaging/channels/channelsStore'
import { goHome } from '@/ui/homeTab'

/** Leads home from the screen of a server that the user has lost or that is none, as soon as it is in front. */
export function useServerGone(serverId: number): boolean {
  const gone = useChannels(({ removed }) => serverId === 0 || serverId in removed)
  useFocusEffect(
    useCallback(() => {
      if (gone) goHome('channels')
    }, [gone]),
  )
  return gone
}
