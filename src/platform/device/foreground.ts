import { AppState } from 'react-native'
import type { ForegroundState } from '@/platform/types'

const isActive = () => AppState.currentState === 'active'

export const foreground: ForegroundState = {
  isActive,
  listen(listener) {
    let last = isActive()
    const subscription = AppState.addEventListener('change', (state) => {
      const active = state === 'active'
      if (active === last) return
      last = active
      listener(active)
    })
    return () => subscription.remove()
  },
}

/** Whether the user looks at the app. */
export const attention = foreground
