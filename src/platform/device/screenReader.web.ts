import { useSyncExternalStore } from 'react'
import { isByKeys } from '@/platform/keyboard/refocus.web'
import type { Unlisten } from '@/platform/types'

const CHANGES = ['keydown', 'pointerdown'] as const

function listen(changed: () => void): Unlisten {
  for (const event of CHANGES) window.addEventListener(event, changed, true)
  return () => {
    for (const event of CHANGES) window.removeEventListener(event, changed, true)
  }
}

/** No browser tells of one. Whoever goes by keys, as its users do, needs the same. */
export const useScreenReader = (): boolean => useSyncExternalStore(listen, isByKeys, () => false)
