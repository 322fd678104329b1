import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { create } from 'zustand'
import { inRounds } from '@/core/inRounds'
import type { ServerMember } from '@/core/protocol'
import { remembered } from '@/core/remembered'
import { api } from '@/core/service/api'
import { isPassing, RETRY_MS } from '@/core/service/apiError'
import { registerSocketHandlers } from '@/core/service/socket'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { readMembers } from '@/messaging/channels/serverRecords'
import { tellFailure } from '@/ui/toast/tellFailure'
import { useNewest } from '@/ui/useNewest'

/** In place of a server: news of any may have been missed. */
const ALL = 0

/** By server: rises when its members change. */
const useMemberNews = create<Record<number, number>>(() => ({}))

const NEWS_WAIT_MS = 600

const changes = inRounds(
  () => NEWS_WAIT_MS,
  (serverId) => {
    useMemberNews.setState((news) => ({ [serverId]: (news[serverId] ?? 0) + 1 }))
    return true
  },
)

registerSocketHandlers({
  connect: () => changes.note(ALL, 'members'),
  'server:changed': ({ serverId, what }) => {
    if (what === 'members' || what === 'roles') changes.note(serverId, what)
  },
})

const serverMembers = remembered(async (serverId: number) => readMembers(await api.serverMembers(serverId)))

interface Members {
  /** null until the first answer; empty when it was a refusal. */
  members: ServerMember[] | null
  reload: () => void
  /** Takes one out whom the service has put out. */
  remove: (userId: number) => void
}

export function useMembers(serverId: number): Members {
  const [members, setMembers] = useState(() => serverMembers.last(serverId))
  const askAnew = useNewest()

  const load = useCallback(
    async function load(quiet: boolean): Promise<void> {
      const isWanted = askAnew()
      try {
        const answer = await serverMembers.ask(serverId)
        if (isWanted()) setMembers(answer)
      } catch (failure) {
        if (!isWanted()) return
        if (isPassing(failure)) setTimeout(() => isWanted() && void load(true), RETRY_MS)
        else setMembers((held) => held ?? [])
        if (!quiet) tellFailure(failure, t('srv.error'), { codes: SERVER_ERRORS })
      }
    },
    [serverId, askAnew],
  )
  const reload = useCallback(() => void load(false), [load])
  useEffect(reload, [reload])

  const news = useMemberNews((state) => (state[serverId] ?? 0) + (state[ALL] ?? 0))
  const known = useRef(news)
  useEffect(() => {
    if (news === known.current) return
    known.current = news
    void load(true)
  }, [news, load])

  const remove = useCallback(
    (userId: number) => {
      // An answer that is on its way would bring back who has gone.
      askAnew()
      const others = (all: ServerMember[]) => all.filter((member) => member.userId !== userId)
      const last = serverMembers.last(serverId)
      if (last) serverMembers.keep(others(last), serverId)
      setMembers((held) => held && others(held))
    },
    [serverId, askAnew],
  )
  return useMemo(() => ({ members, reload, remove }), [members, reload, remove])
}
