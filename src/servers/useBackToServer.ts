import { router } from 'expo-router'
import { setHomeTab } from '@/ui/homeTab'
import { useGoBackOr } from '@/ui/leaveScreen'

/** Leaves a screen of a server for the one before it, or for the server. */
export const useBackToServer = (serverId: number): (() => void) =>
  useGoBackOr(() => {
    setHomeTab('channels')
    router.replace({ pathname: '/server/[id]', params: { id: String(serverId) } })
  })
