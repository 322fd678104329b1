import { keepSame, mapChanged, without } from '@/core/keepSame'
import type { MuteChange, Server } from '@/core/protocol'
import { api } from '@/core/service/api'
import { makeOnce } from '@/core/service/makeOnce'
import type { SocketHandlers } from '@/core/service/socket'
import { answerOrder } from '@/messaging/answerOrder'
import type { ChannelsCore } from './channelsCore'
import type { JoinedServer, ServerActions } from './channelsState'
import { patchChannel, patchDetail, patchServer, recountServer } from './heldServerRules'
import type { ServerList } from './serverList'
import { readChannel, readFoundServers, readServer, readServerDetail, readServers } from './serverRecords'

type Action =
  | 'createServer'
  | 'joinServer'
  | 'joinPublic'
  | 'createChannel'
  | 'discover'
  | 'muteServer'
  | 'unmuteChannel'
  | 'markServerRead'

/** Finding and joining servers, and what the user sets in them. */
export function createServerActions(
  core: ChannelsCore,
  { loadServers, refreshSoon }: ServerList,
): { actions: Pick<ServerActions, Action>; handlers: SocketHandlers } {
  const { get, set, unread } = core
  const muteOrder = answerOrder<number>()

  function addServer(reply: Server, myRole: Server['myRole']): void {
    const row = readServer({ ...reply, myRole })
    if (!row) return
    set(
      core.changedServers(({ servers }) =>
        servers.some(({ id }) => id === row.id) ? {} : { servers: [...servers, row] },
      ),
    )
    set({ removed: without(get().removed, [row.id]) })
  }

  async function join(asking: Promise<JoinedServer>): Promise<JoinedServer> {
    const reply = await asking
    addServer(reply, reply.myRole)
    return reply
  }

  function applyMute({ kind, id, serverId = 0, mutedUntil: until }: MuteChange): void {
    const mutedUntil = until || null
    if (kind === 'server') {
      set(
        core.changedServers(({ servers, details }) => ({
          servers: patchServer(servers, id, { mutedUntil }),
          details: patchDetail(details, id, { mutedUntil }),
        })),
      )
    }
    if (kind !== 'channel' || !serverId) return
    set(
      core.changedServers((held) => {
        const details = patchChannel(held.details, serverId, id, { mutedUntil })
        const mutes = held.servers.find((row) => row.id === serverId)?.mutedChannels ?? {}
        const others = without(mutes, [id])
        const mutedChannels = keepSame(mutes, mutedUntil ? { ...others, [id]: mutedUntil } : others)
        const servers = patchServer(held.servers, serverId, { mutedChannels })
        return { details, servers: recountServer(servers, details, serverId) }
      }),
    )
    if (!get().details[serverId]) refreshSoon()
  }

  function serverRead({ serverId }: { serverId: number }): void {
    const nothing = { unreadCount: 0, mentionCount: 0 }
    unread.forget((message) => message.serverId === serverId)
    set(
      core.changedServers(({ servers, details }) => {
        const channels = mapChanged(details[serverId]?.channels ?? [], (channel) =>
          channel.unreadCount || channel.mentionCount ? { ...channel, ...nothing } : channel,
        )
        return {
          servers: patchServer(servers, serverId, nothing),
          details: patchDetail(details, serverId, { channels }),
        }
      }),
    )
  }

  return {
    actions: {
      async createServer(name, description) {
        const reply = await makeOnce(`server ${name}`, {
          ask: () => api.createServer(name, description),
          isAlike: (row) => row.myRole === 'owner' && row.name === name,
          held: get().servers,
          look: () => api.myServers().then(readServers),
        })
        addServer(reply, 'owner')
        return reply
      },

      joinServer: (code) => join(api.joinServer(code)),

      async joinPublic(serverId) {
        const reply = await join(api.joinPublicServer(serverId))
        void loadServers()
        return reply
      },

      async createChannel(serverId, channel) {
        const { name, type } = channel
        const reply = await makeOnce(`${type} channel ${name} in ${serverId}`, {
          ask: () => api.createChannel(serverId, channel),
          isAlike: (row) => row.name === name && row.type === type,
          held: get().details[serverId]?.channels ?? [],
          look: async () => readServerDetail(await api.server(serverId))?.channels ?? [],
        })
        const made = readChannel(reply)
        if (!made) return reply
        set(
          core.changedServers(({ details }) => {
            const channels = details[serverId]?.channels ?? []
            const isKnown = channels.some(({ id }) => id === made.id)
            return isKnown
              ? {}
              : { details: patchDetail(details, serverId, { channels: [...channels, made] }) }
          }),
        )
        return made
      },

      async discover(query) {
        const found = readFoundServers(await api.discoverServers(query))
        const mine = new Set(get().servers.map(({ id }) => id))
        return found.map((row) => (mine.has(row.id) ? { ...row, isMember: true } : row))
      },

      async muteServer(id, minutes) {
        const isNewest = muteOrder(id)
        const { mutedUntil } = await api.muteServer(id, minutes === 0 ? { muted: false } : { minutes })
        if (isNewest()) applyMute({ kind: 'server', id, mutedUntil })
      },

      async unmuteChannel(serverId, id) {
        const { mutedUntil } = await api.muteChannel(serverId, id, { muted: false })
        applyMute({ kind: 'channel', id, serverId, mutedUntil })
      },

      async markServerRead(serverId) {
        await api.markServerRead(serverId)
        // More may have been written before this answer came.
        void loadServers()
        if (get().details[serverId]) void get().loadServer(serverId, { quiet: true })
      },
    },
    handlers: { 'mute:changed': applyMute, 'server:read': serverRead },
  }
}
