import type { Unlisten } from '@/platform/types'

/** Hears when another window of the app has written the file: this one would write over it. */
export function onOtherWrite(name: string, listener: () => void): Unlisten {
  if (typeof window === 'undefined') return () => {}
  const onStorage = ({ key }: StorageEvent) => {
    if (key === name) listener()
  }
  window.addEventListener('storage', onStorage)
  return () => window.removeEventListener('storage', onStorage)
}
