import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { create } from 'zustand'
import { api } from '@/core/api'
import type { ServerMember } from '@/core/protocol'
import { apiErrorText } from '@/core/serverErrorText'
import { sessionGuard } from '@/core/sessionGuard'
import { registerSocketHandlers } from '@/core/socket'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { readMembers } from '@/messaging/channels/serverRecords'
import { toast } from '@/ui/toast'

/** By server: rises when its members change. */
const useMemberNews = create<Record<number, number>>(() => ({}))

registerSocketHandlers({
  'server:changed': ({ serverId, what }) => {
    if (what === 'members' || what === 'roles') {
      useMemberNews.setState((news) => ({ [serverId]: (news[serverId] ?? 0) + 1 }))
    }
  },
})

/** Many changes close together make one reload. */
const NEWS_WAIT_MS = 600

interface Members {
  /** null until the first answer. */
  members: ServerMember[] | null
  reload: () => void
  /** Takes one out whom the service has put out. */
  remove: (userId: number) => void
}

export function useMembers(serverId: number): Members {
  const [members, setMembers] = useState<ServerMember[] | null>(null)
  /** Rises with every request and change: an older answer would bring back who has gone. */
  const latest = useRef(0)

  const load = useCallback(
    async (quiet: boolean) => {
      const own = ++latest.current
      const isCurrent = sessionGuard()
      try {
        const answer = readMembers(await api.serverMembers(serverId))
        if (own === latest.current && isCurrent()) setMembers(answer)
      } catch (failure) {
        if (own !== latest.current || !isCurrent()) return
        setMembers((held) => held ?? [])
        if (!quiet) toast(apiErrorText(failure, t('srv.error'), SERVER_ERRORS))
      }
    },
    [serverId],
  )
  const reload = useCallback(() => void load(false), [load])
  useEffect(() => {
    setMembers(null)
    reload()
    return () => {
      latest.current += 1
    }
  }, [reload])

  const news = useMemberNews((state) => state[serverId] ?? 0)
  const known = useRef(news)
  useEffect(() => {
    if (news === known.current) return
    known.current = news
    const timer = setTimeout(() => void load(true), NEWS_WAIT_MS)
    return () => clearTimeout(timer)
  }, [news, load])

  const remove = useCallback((userId: number) => {
    latest.current += 1
    setMembers((held) => held && held.filter((member) => member.userId !== userId))
  }, [])
  return useMemo(() => ({ members, reload, remove }), [members, reload, remove])
}
