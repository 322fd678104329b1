import { type ReactElement, useState } from 'react'
import { RefreshControl, type RefreshControlProps } from 'react-native'
import { colors } from './theme'

/** For a list that loads again when it is pulled down. A load that fails tells of it in its own way. */
export function useRefreshControl(load: () => Promise<unknown>): ReactElement<RefreshControlProps> {
  const [refreshing, setRefreshing] = useState(false)
  const refresh = async () => {
    setRefreshing(true)
    await load().catch(() => undefined)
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
