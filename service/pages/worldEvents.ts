import { nameOf } from '../accounts/accounts'
import { userPlace } from '../base/live'
import type { Service } from '../base/service'
import type { PageEvents } from '../base/sockets'
import type { Account } from '../base/world'
import { chatOf } from '../chats/chats'
import { communityOf } from '../servers/communities'
import type { Walker } from './pageProtocol'

const clamp = (value: number) => Math.min(95, Math.max(5, Math.round(value)))

/** People who walk about in the camp of a server, or of a chat, whose id is then negative. */
export function worldEvents(service: Service): PageEvents {
  /** Only for members. */
  const campOf = (worldId: number, me: Account): Map<number, Walker> => {
    if (worldId > 0) communityOf(service, worldId, me.user.id)
    else chatOf(service.world, -worldId, me.user.id)
    const { camps } = service.world
    const camp = camps.get(worldId) ?? new Map<number, Walker>()
    camps.set(worldId, camp)
    return camp
  }
  const tell = (worldId: number, camp: Map<number, Walker>) => {
    const present = [...camp.values()].filter(({ id }) => service.live.isConnected(id))
    service.live.send([...camp.keys()].map(userPlace), 'world:people', { worldId, people: present })
  }

  return {
    'world:can': () => ({ can: service.options.world }),

    'world:enter': ({ me, body }) => {
      const worldId = body.number('worldId')
      const camp = campOf(worldId, me)
      const { id } = me.user
      const around = camp.size * 2.4
      camp.set(id, {
        id,
        name: nameOf(me),
        x: clamp(50 + 26 * Math.cos(around)),
        y: clamp(55 + 30 * Math.sin(around)),
      })
      tell(worldId, camp)
    },

    'world:walk': ({ me, body }) => {
      const worldId = body.number('worldId')
      const camp = campOf(worldId, me)
      const walker = camp.get(me.user.id)
      if (!walker) return
      walker.x = clamp(body.number('x'))
      walker.y = clamp(body.number('y'))
      tell(worldId, camp)
    },
  }
}
