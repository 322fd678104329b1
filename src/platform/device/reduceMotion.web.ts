import type { SystemReduceMotion } from '@/platform/types'

const query =
  typeof window === 'undefined' || !window.matchMedia
    ? null
    : window.matchMedia('(prefers-reduced-motion: reduce)')

export const systemReduceMotion: SystemReduceMotion = {
  ask: async () => query?.matches ?? false,
  listen(listener) {
    if (!query) return () => {}
    const onChange = (event: MediaQueryListEvent) => listener(event.matches)
    query.addEventListener('change', onChange)
    return () => query.removeEventListener('change', onChange)
  },
}
