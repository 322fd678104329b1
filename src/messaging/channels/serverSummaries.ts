import { keepSame } from '@/core/keepSame'
import type { Server, ServerDetail } from '@/core/protocol'
import { api } from '@/core/service/api'
import { monotonicNow } from '@/platform/device/monotonic'
import { patchServer, recountServer } from './channelRules'
import type { ChannelsCore } from './channelsCore'
import { readServers } from './serverRecords'

const SOONEST_MS = 400
const APART_MS = 5000

export type ServerSummaries = ReturnType<typeof createSummaries>

/** The counts of servers that are not open. */
export function createSummaries({ get, set, withNews }: ChannelsCore) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastAt = -Infinity

  async function refresh(): Promise<void> {
    timer = undefined
    lastAt = monotonicNow()
    const { answer, news } = await withNews(api.myServers().then(readServers, () => null))
    if (!answer) return
    const { servers, details } = get()
    const rows = news.addTo({ servers: answer, details }).servers
    set({ servers: recountOpened(rows.reduce(takeCounts, servers), details) })
    if (rows.some(({ id }) => news.written.has(id) && !(id in details))) refreshSummaries()
  }

  /** Many calls make one request. */
  function refreshSummaries(): void {
    timer ??= setTimeout(refresh, Math.max(SOONEST_MS, APART_MS - (monotonicNow() - lastAt)))
  }

  return {
    refreshSummaries,
    forget(): void {
      clearTimeout(timer)
      timer = undefined
    },
  }
}

function takeCounts(servers: Server[], row: Server): Server[] {
  const held = servers.find(({ id }) => id === row.id)
  return patchServer(servers, row.id, {
    unreadCount: row.unreadCount,
    mentionCount: row.mentionCount,
    mutedUntil: row.mutedUntil,
    mutedChannels: keepSame(held?.mutedChannels, row.mutedChannels),
  })
}

/** The channels of an opened server know its counts better than its row. */
export function recountOpened(servers: Server[], details: Record<number, ServerDetail>): Server[] {
  return Object.values(details).reduce((rows, { id }) => recountServer(rows, details, id), servers)
}
