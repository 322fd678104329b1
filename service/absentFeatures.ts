import type { Badges, WornState } from '@/core/protocol'
import { communityOf, roomOf } from './communities'
import { refuse } from './refusal'
import type { Routes } from './routes'
import type { Service } from './service'
import type { Events } from './sockets'

/** What this service does not have, said in the way the app understands. */
export function absentRoutes(service: Service): Routes {
  return {
    'GET /badges': (): Badges => ({ badges: {}, defs: [] }),
    'GET /shop/state': () => ({ visible: false }),
    'GET /shop/worn': (): WornState => ({ worn: {}, items: {} }),
    'GET /gifs': () => refuse(404, 'chat.gifOff'),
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

export const absentEvents: Events = {
  'world:can': () => ({ can: false }),
}
