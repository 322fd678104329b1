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
import { isPassing, RETRY_MS } from '@/messaging/passingFailure'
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

/** Those of the server opened last: they stand there until the service has answered again. */
let last: { serverId: number; members: ServerMember[]; isCurrent: () => boolean } | null = null

const lastOf = (serverId: number) => (last?.serverId === serverId && last.isCurrent() ? last.members : null)

interface Members {
  /** null until the first answer. */
  members: ServerMember[] | null
  reload: () => void
  /** Takes one out whom the service has put out. */
  remove: (userId: number) => void
}

export function useMembers(serverId: number): Members {
  const [members, setMembers] = useState(() => lastOf(serverId))
  /** Rises with every request and change: an older answer would bring back who has gone. */
  const latest = useRef(0)

  const load = useCallback(
    async function load(quiet: boolean): Promise<void> {
      const own = ++latest.current
      const isCurrent = sessionGuard()
      try {
        const members = readMembers(await api.serverMembers(serverId))
        if (own !== latest.current || !isCurrent()) return
        last = { serverId, members, isCurrent }
        setMembers(members)
      } catch (failure) {
        if (own !== latest.current || !isCurrent()) return
        setMembers((held) => held ?? [])
        if (isPassing(failure)) setTimeout(() => own === latest.current && void load(true), RETRY_MS)
        if (!quiet) toast(apiErrorText(failure, t('srv.error'), SERVER_ERRORS))
      }
    },
    [serverId],
  )
  const reload = useCallback(() => void load(false), [load])
  useEffect(() => {
    setMembers(lastOf(serverId))
    reload()
    return () => {
      latest.current += 1
    }
  }, [serverId, reload])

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
    const others = (members: ServerMember[]) => members.filter((member) => member.userId !== userId)
    if (last) last = { ...last, members: others(last.members) }
    setMembers((held) => held && others(held))
  }, [])
  return useMemo(() => ({ members, reload, remove }), [members, reload, remove])
}
