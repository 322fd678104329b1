import { type ReactElement, useState } from 'react'
import { RefreshControl, type RefreshControlProps } from 'react-native'
import { useChannels } from '@/messaging/channels/channelsStore'
import { colors } from '@/ui/theme'

/** For a list that loads its server again when it is pulled down. */
export function useServerRefresh(serverId: number): ReactElement<RefreshControlProps> {
  const [refreshing, setRefreshing] = useState(false)
  const refresh = async () => {
    setRefreshing(true)
    await useChannels.getState().loadServer(serverId)
    setRefreshing(false)
  }
  return (
    <RefreshControl
      refreshing={refreshing}
      onRefresh={() => void refresh()}
      tintColor={colors.accent}
      colors={[colors.accent]}
    />
  )
}
