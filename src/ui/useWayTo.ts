import { router, useNavigationContainerRef } from 'expo-router'
import { useCallback } from 'react'

interface Way {
  pathname: '/chat/[id]' | '/server/[id]' | '/contacts'
  params?: { id: string; name?: string }
}

const idOf = (params: object | undefined) => (params as Way['params'])?.id

/** Back to the screen where it is open already, else on to a new one: going to and fro must not pile them up. */
export function useWayTo(): (way: Way) => void {
  const navigation = useNavigationContainerRef()
  return useCallback(
    ({ pathname, params }) => {
      // The router puts all screens into one stack, which is the only thing at its root.
      const routes = navigation.getRootState()?.routes[0]?.state?.routes ?? []
      const open = routes.findLastIndex(
        (route) => `/${route.name}` === pathname && idOf(route.params) === params?.id,
      )
      const above = routes.length - 1 - open
      if (open < 0) router.push({ pathname, params })
      else if (above) router.dismiss(above)
    },
    [navigation],
  )
}
