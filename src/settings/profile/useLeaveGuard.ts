import { router, useIsFocused, useNavigation } from 'expo-router'
import { useCallback, useEffect, useState } from 'react'
import { useChat } from '@/messaging/chats/chatStore'
import { backKey } from '@/platform/screen/backKey'

interface RemovalEvent {
  preventDefault: () => void
  data: { action: object }
}

/** The part of the router's own object that this needs; its types name no screens here. */
interface Navigation {
  addListener: (type: 'beforeRemove', listener: (event: RemovalEvent) => void) => () => void
  dispatch: (action: object) => void
}

/** Holds the screen while leaving it would lose something, until the user has answered. */
export function useLeaveGuard(isOn: boolean) {
  const navigation = useNavigation<Navigation>()
  const isFocused = useIsFocused()
  const [held, setHeld] = useState<{ action: object } | null>(null)
  if (held && !isFocused) setHeld(null)

  useEffect(() => {
    if (!isOn || !isFocused) return
    const stop = navigation.addListener('beforeRemove', (event) => {
      // The end of a session takes every screen with it.
      if (useChat.getState().status !== 'signedIn') return
      event.preventDefault()
      setHeld({ action: event.data.action })
    })
    // A browser's own back tells the router only afterwards.
    const stopBack = backKey.listen(() => {
      router.back()
      return true
    })
    return () => {
      stop()
      stopBack()
    }
  }, [isOn, isFocused, navigation])

  const stay = useCallback(() => setHeld(null), [])
  const leave = () => {
    setHeld(null)
    if (held) navigation.dispatch(held.action)
  }
  return { isAsking: held !== null, stay, leave }
}
