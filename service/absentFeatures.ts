import type { Badges } from '@/core/protocol'
import type { Routes } from './base/routes'

/** What this service does not have, said in the way the app understands. */
export function absentRoutes(): Routes {
  return {
    'GET /badges': (): Badges => ({ badges: {}, defs: [] }),
    'GET /push/config': () => ({ enabled: false }),
    'POST /push/unregister': () => undefined,
  }
}
