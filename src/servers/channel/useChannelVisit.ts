import { useFocusEffect } from 'expo-router'
import { useCallback } from 'react'
import { useChannels } from '@/messaging/channels/channelsStore'

/** The channel is open while its screen is in front. */
export function useChannelVisit(channelId: number, kind: 'text' | 'voice'): void {
  useFocusEffect(
    useCallback(() => {
      useChannels.getState().openChannel(channelId, kind)
      return () => useChannels.getState().closeChannel(channelId)
    }, [channelId, kind]),
  )
}
