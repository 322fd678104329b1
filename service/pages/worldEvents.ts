import { nameOf } from '../accounts/accounts'
import type { Service } from '../base/service'
import type { PageEvents } from '../base/sockets'
import type { Account } from '../base/world'
import { chatOf } from '../chats/chats'
import { communityOf } from '../servers/communities'
import type { Walker } from './pageProtocol'

const clamp = (value: number) => Math.min(95, Math.max(5, Math.round(value)))

/** To the pages that show the camp. */
function tell(service: Service, worldId: number, camp: Map<string, Walker>): void {
  service.live.send([...camp.keys()], 'world:people', { worldId, people: [...camp.values()] })
}

/** Whoever closes the page is gone from the camp. */
export function loseWalker(service: Service, socketId: string): void {
  for (const [worldId, camp] of service.world.camps) {
    if (camp.delete(socketId)) tell(service, worldId, camp)
  }
}

/** People who walk about in the camp of a server, or of a chat, whose id is then negative. */
export function worldEvents(service: Service): PageEvents {
  /** Only for members. */
  const campOf = (worldId: number, me: Account): Map<string, Walker> => {
    if (worldId > 0) communityOf(service, worldId, me.user.id)
    else chatOf(service.world, -worldId, me.user.id)
    const { camps } = service.world
    const camp = camps.get(worldId) ?? new Map<string, Walker>()
    camps.set(worldId, camp)
    return camp
  }

  return {
    'world:can': () => ({ can: service.options.world }),

    'world:enter': ({ me, body, socket }) => {
      const worldId = body.number('worldId')
      const camp = campOf(worldId, me)
      const around = camp.size * 2.4
      camp.set(socket.id, {
        id: me.user.id,
        name: nameOf(me),
        x: clamp(50 + 26 * Math.cos(around)),
        y: clamp(55 + 30 * Math.sin(around)),
      })
      tell(service, worldId, camp)
    },

    'world:walk': ({ me, body, socket }) => {
      const worldId = body.number('worldId')
      const camp = campOf(worldId, me)
      const walker = camp.get(socket.id)
      if (!walker) return
      walker.x = clamp(body.number('x'))
      walker.y = clamp(body.number('y'))
      tell(service, worldId, camp)
    },
  }
}
