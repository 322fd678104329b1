import { AccessibilityInfo } from 'react-native'
import type { SystemReduceMotion } from '@/platform/types'

export const systemReduceMotion: SystemReduceMotion = {
  ask: () => AccessibilityInfo.isReduceMotionEnabled(),
  listen(listener) {
    const subscription = AccessibilityInfo.addEventListener('reduceMotionChanged', listener)
    return () => subscription.remove()
  },
}
