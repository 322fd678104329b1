import type { Badges } from '@/core/protocol'
import type { Routes } from './base/routes'
import type { Service } from './base/service'
import { communityOf, roomOf } from './servers/communities'

/** What this service does not have, said in the way the app understands. */
export function absentRoutes(service: Service): Routes {
  return {
    'GET /badges': (): Badges => ({ badges: {}, defs: [] }),
    'GET /push/config': () => ({ enabled: false }),
    'POST /push/unregister': () => undefined,

    'GET /bots/servers/:id': ({ me, params }) => {
      communityOf(service, params.id('id'), me.user.id)
      return { bots: [] }
    },

    'GET /bots/channels/:id/commands': ({ me, params }) => {
      roomOf(service, params.id('id'), me.user.id)
      return { apps: [] }
    },
  }
}
