import { performAndroidHapticsAsync, type AndroidHaptics } from 'expo-haptics'
import { Vibration } from 'react-native'
import type { Vibrator } from '@/platform/types'

export const vibrator: Vibrator = {
  async perform(constant) {
    const name = constant.toLowerCase().replaceAll('_', '-') as AndroidHaptics
    try {
      await performAndroidHapticsAsync(name)
      return true
    } catch {
      return false
    }
  },
  vibrate: (ms) => Vibration.vibrate(ms),
  repeat: (pattern) => Vibration.vibrate([...pattern], true),
  cancel: () => Vibration.cancel(),
}
