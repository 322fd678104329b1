import { router } from 'expo-router'
import { useEffect } from 'react'
import { isInCall, useCall } from '@/calls/callStore'
import { answerOnScreen, setCallNavigator } from '@/calls/ringing/ringing'

/** Whether the app's screens are there: they go with its window, and the program may live on. */
let isOpen = false
let isAwaited = false

export function openCallScreen(): void {
  // The router keeps what it cannot do yet, and breaks the next window with it.
  isAwaited = !isOpen
  if (isOpen) router.navigate('/call')
}

/** For what lives as long as the screens do. */
export function useCallScreen(): void {
  useEffect(() => {
    isOpen = true
    if (isAwaited && isInCall(useCall.getState())) openCallScreen()
    isAwaited = false
    return () => {
      isOpen = false
    }
  }, [])
}

/** false when the call could not be entered; the call store's notice tells why. */
export async function answer(): Promise<boolean> {
  const isOn = await answerOnScreen()
  if (isOn) openCallScreen()
  return isOn
}

setCallNavigator(openCallScreen)
