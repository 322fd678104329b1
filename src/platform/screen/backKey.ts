import { BackHandler } from 'react-native'
import type { BackKey, Unlisten } from '@/platform/types'

export const backKey: BackKey = {
  listen(handler) {
    const subscription = BackHandler.addEventListener('hardwareBackPress', handler)
    return () => subscription.remove()
  },
}

/** A system window hears the key for itself and keeps it from the listeners below. */
export const coverBackKey =
  (_handler: () => boolean): Unlisten =>
  () => {}
