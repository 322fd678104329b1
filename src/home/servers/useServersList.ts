import { useMemo, useReducer, useState } from 'react'
import { useWhenMuteEnds } from '@/alerts/muteTimers'
import type { Server } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { useChat } from '@/messaging/chats/chatStore'
import { nextMuteEnd } from '@/messaging/muteRules'
import { useServerFavorites } from './serverFavorites'
import { emptyFilterText, filterCounts, filterServers, type ServerFilter } from './serverFilterRules'
import { useServerOverview, useVoiceByServer, useVoiceQueries } from './useServerOverview'

/** The clock, which only moves on when a mute ends. */
function useTimeOfMutes(servers: readonly Server[]): number {
  const [now, moveOn] = useReducer(serviceNow, 0, serviceNow)
  const end = useMemo(() => nextMuteEnd([...servers], now), [servers, now])
  useWhenMuteEnds(end, moveOn)
  return now
}

/** What the servers tab shows of the user's servers, and what it knows of their life. */
export function useServersList(servers: Server[]) {
  const [query, setQueryText] = useState('')
  const [filter, setFilterName] = useState<ServerFilter>('all')
  const [opened, setOpened] = useState<number | null>(null)
  const [favorites, toggleFavorite] = useServerFavorites()
  const connected = useChat((state) => state.socketConnected)
  const now = useTimeOfMutes(servers)

  const key = servers.map(({ id }) => id).join()
  const ids = useMemo(() => (key ? key.split(',').map(Number) : []), [key])
  useVoiceQueries(ids)
  const overview = useServerOverview(ids.length)
  const voice = useVoiceByServer(ids)

  const context = useMemo(() => ({ voice, favorites, now }), [voice, favorites, now])
  const counts = useMemo(() => filterCounts(servers, context), [servers, context])
  const shown = useMemo(
    () => filterServers(servers, filter, query, context),
    [servers, filter, query, context],
  )

  const actions = useMemo(
    () => ({
      setQuery(text: string) {
        setQueryText(text)
        setOpened(null)
      },
      setFilter(name: ServerFilter) {
        setFilterName(name)
        setOpened(null)
      },
      toggleOpen: (id: number) => setOpened((now) => (now === id ? null : id)),
    }),
    [],
  )
  return {
    query,
    filter,
    shown,
    counts,
    emptyText: emptyFilterText(filter, query),
    voice,
    overview,
    favorites,
    toggleFavorite,
    openId: shown.some(({ id }) => id === opened) ? opened : null,
    connected,
    ...actions,
  }
}
