import { keepSame, without } from '@/core/keepSame'
import type { Server, ServerDetail } from '@/core/protocol'
import { api } from '@/core/service/api'
import { getSocket } from '@/core/service/socket'
import { monotonicNow } from '@/platform/device/monotonic'
import type { ChannelsCore } from './channelsCore'
import type { ServerActions } from './channelsState'
import { createCountChecks } from './countChecks'
import { recountServer, settleCounts } from './heldServerRules'
import type { ServersAnswer } from './serverChanges'
import { readServers } from './serverRecords'

const SOONEST_MS = 400
const APART_MS = 5000
const MOST_APART_MS = 80_000

export type ServerList = ReturnType<typeof createServerList>

/** The list of the user's servers, with the counts of those that are not open. */
export function createServerList(core: ChannelsCore) {
  const { get, set, unread } = core
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastAt = -Infinity
  /** Grows while the service fails. */
  let apart = APART_MS
  const checks = createCountChecks((serverId) => {
    if (serverId in get().details) void get().loadServer(serverId, { quiet: true })
    else refreshSoon()
  })

  const loadServers: ServerActions['loadServers'] = async () => {
    clearTimeout(timer)
    timer = undefined
    lastAt = monotonicNow()
    set({ loadingServers: true })
    const reply = await core
      .askServers('list', api.myServers().then(readServers))
      .catch(() => 'failed' as const)
    if (!reply) return
    if (reply === 'failed') {
      // Without a connection the next one brings the list.
      if (getSocket()?.connected) refreshSoon()
      apart = Math.min(MOST_APART_MS, apart * 2)
    } else {
      apart = APART_MS
      takeList(reply)
    }
    set({ serversLoaded: true, serversFailed: reply === 'failed', loadingServers: false })
  }

  function takeList({ answer, askedAt, withNews }: ServersAnswer<Server[]>): void {
    const { servers, details, removed } = get()
    const rows = withNews({ servers: answer, details }).servers.map((row) => {
      if (!(row.id in details)) checks.answered(row.id, askedAt)
      const before = servers.find(({ id }) => id === row.id)
      return settleCounts(row, before, unread.countInServer(row.id, askedAt))
    })
    const ids = rows.map(({ id }) => id)
    // Those removed before the question are there again.
    set({ servers: keepSame(servers, recountOpened(rows, details)), removed: without(removed, ids) })
  }

  /** Many calls make one request. */
  function refreshSoon(): void {
    timer ??= setTimeout(loadServers, Math.max(SOONEST_MS, apart - (monotonicNow() - lastAt)))
  }

  return {
    loadServers,
    refreshSoon,
    checks,
    forget(): void {
      checks.forget()
      clearTimeout(timer)
      timer = undefined
      apart = APART_MS
    },
  }
}

/** The channels of an opened server know its counts better than its row. */
const recountOpened = (servers: Server[], details: Record<number, ServerDetail>): Server[] =>
  Object.values(details).reduce((rows, { id }) => recountServer(rows, details, id), servers)
