import type { Server } from '@/core/protocol'
import { searchFor } from '@/core/searchFor'
import { t, type TextKey } from '@/i18n/text'
import { serverRowCounts } from '@/messaging/badgeRules'
import type { ServerVoice } from './serverVoiceRules'

export const FILTERS = ['all', 'voice', 'unread', 'favorites'] as const

export type ServerFilter = (typeof FILTERS)[number]

const FILTER_TEXTS: Record<ServerFilter, { label: TextKey; empty: TextKey }> = {
  all: { label: 'srv.filterAll', empty: 'srv.noServerFound' },
  voice: { label: 'srv.filterVoice', empty: 'srv.emptyVoice' },
  unread: { label: 'srv.filterUnread', empty: 'srv.emptyUnread' },
  favorites: { label: 'srv.filterFavorites', empty: 'srv.emptyFavorites' },
}

export const filterLabel = (filter: ServerFilter): string => t(FILTER_TEXTS[filter].label)

export const emptyFilterText = (filter: ServerFilter, query: string): string =>
  t(FILTER_TEXTS[query.trim() ? 'all' : filter].empty)

export interface FilterContext {
  voice: Readonly<Record<number, ServerVoice>>
  favorites: readonly number[]
  now?: number
}

export function matchesFilter(filter: ServerFilter, server: Server, context: FilterContext): boolean {
  if (filter === 'voice') return Boolean(context.voice[server.id]?.people.length)
  if (filter === 'unread') return serverRowCounts(server, context.now).unread > 0
  if (filter === 'favorites') return context.favorites.includes(server.id)
  return true
}

export function filterServers(
  servers: readonly Server[],
  filter: ServerFilter,
  query: string,
  context: FilterContext,
): Server[] {
  const isFound = searchFor(query)
  return servers.filter((server) => matchesFilter(filter, server, context) && isFound(server.name))
}

export type FilterCounts = Record<ServerFilter, number>

/** What is typed into the search changes none of them. */
export function filterCounts(servers: readonly Server[], context: FilterContext): FilterCounts {
  const count = (filter: ServerFilter) =>
    servers.filter((server) => matchesFilter(filter, server, context)).length
  return { all: count('all'), voice: count('voice'), unread: count('unread'), favorites: count('favorites') }
}
