import { api } from '@/core/api'
import type { Server, ServerDetail } from '@/core/protocol'
import { sessionGuard } from '@/core/sessionGuard'
import { keepSame } from '@/messaging/messages/keepSame'
import { monotonicNow } from '@/platform/monotonic'
import { patchServer, recountServer } from './channelRules'
import { channelsData } from './channelsData'
import { readServers } from './serverRecords'

const SOONEST_MS = 400
const APART_MS = 5000

let timer: ReturnType<typeof setTimeout> | undefined
let lastAt = -Infinity

/** Asks for the counts of servers that are not open; many calls make one request. */
export function refreshSummaries(): void {
  if (timer) return
  timer = setTimeout(refresh, Math.max(SOONEST_MS, APART_MS - (monotonicNow() - lastAt)))
}

export function cancelSummaries(): void {
  clearTimeout(timer)
  timer = undefined
}

async function refresh(): Promise<void> {
  timer = undefined
  lastAt = monotonicNow()
  const isCurrent = sessionGuard()
  const rows = await api.myServers().catch(() => null)
  if (!rows || !isCurrent()) return
  channelsData.setState(({ servers, details }) => ({
    servers: recountOpened(readServers(rows).reduce(takeCounts, servers), details),
  }))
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
