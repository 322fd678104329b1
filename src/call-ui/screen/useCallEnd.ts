import { router, useNavigation, useRoute } from 'expo-router'
import { CommonActions } from 'expo-router/react-navigation'
import { useEffect } from 'react'
import { useLatest } from '@/ui/useLatest'

/** Without a call the screen goes; one that was opened above it stays. */
export function useCallEnd(isOver: boolean): void {
  const navigation = useNavigation()
  const { key } = useRoute()
  const leave = useLatest(() => {
    const state = navigation.getState()
    // Loaded at this address, the app cannot go back yet.
    if (!state || !router.canGoBack()) return router.dismissTo('/')
    if (state.routes.at(-1)?.key === key) return navigation.goBack()
    const routes = state.routes.filter((route) => route.key !== key)
    navigation.dispatch(CommonActions.reset({ ...state, routes, index: routes.length - 1 }))
  })
  useEffect(() => {
    if (isOver) leave()
  }, [isOver, leave])
}
