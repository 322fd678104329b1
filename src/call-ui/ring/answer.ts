import { router } from 'expo-router'
import { answerOnScreen, setCallNavigator } from '@/calls/ringing/ringing'

export const openCallScreen = (): void => router.navigate('/call')

/** false when the call could not be entered; the call store's notice tells why. */
export async function answer(): Promise<boolean> {
  const isOn = await answerOnScreen()
  if (isOn) openCallScreen()
  return isOn
}

setCallNavigator(openCallScreen)
