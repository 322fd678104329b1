import type { ForegroundState } from '@/platform/types'

const page = typeof document === 'undefined' ? null : document

export const foreground: ForegroundState = {
  isActive: () => page?.visibilityState !== 'hidden',
  listen(listener) {
    if (!page) return () => {}
    const onChange = () => listener(page.visibilityState !== 'hidden')
    page.addEventListener('visibilitychange', onChange)
    return () => page.removeEventListener('visibilitychange', onChange)
  },
}
