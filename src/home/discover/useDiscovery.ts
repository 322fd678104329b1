import { useEffect, useRef, useState } from 'react'
import type { FoundServer } from '@/core/protocol'
import { apiErrorText } from '@/core/service/serverErrorText'
import { SessionOver } from '@/core/session/sessionGuard'
import { tellJoined } from '@/home/servers/tellJoined'
import { INVITE_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { haptic } from '@/ui/haptics'
import { reduceMotionNow } from '@/ui/motion/motion'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'

const TYPING_MS = 250

/** null until the first answer has come. */
type Results = FoundServer[] | 'failed' | null

/** The public servers for what is typed. */
export function useFoundServers(visible: boolean, query: string) {
  const [results, setResults] = useState<Results>(null)
  const [tries, setTries] = useState(0)
  useEffect(() => {
    if (!visible) return
    let isWanted = true
    const search = async () => {
      // The next try has not failed yet.
      setResults((last) => (last === 'failed' ? null : last))
      const found = await useChannels
        .getState()
        .discover(query.trim())
        .catch(() => 'failed' as const)
      if (isWanted) setResults(found)
    }
    const timer = setTimeout(() => void search(), query ? TYPING_MS : 0)
    return () => {
      isWanted = false
      clearTimeout(timer)
    }
  }, [visible, query, tries])
  return {
    results,
    retry: () => {
      setResults(null)
      setTries((count) => count + 1)
    },
    forget: () => setResults(null),
  }
}

const OPEN_AFTER_MS = 420

interface Joining {
  /** The server on its way, or just joined: until the sheet has gone no other one can be. */
  id: number | null
  isDone: boolean
  /** By server: why it could not be joined. */
  errors: Readonly<Record<number, string>>
}

const NOTHING: Joining = { id: null, isDone: false, errors: {} }

/** Joins one public server at a time, and opens it a moment later. */
export function useJoining(visible: boolean, onOpen: (server: FoundServer) => void) {
  const [joining, setJoining] = useState(NOTHING)
  const [opening, setOpening] = useState<FoundServer | null>(null)
  const open = useLatest(onOpen)
  /** Rises when the sheet closes: what was asked before then opens nothing any more. */
  const closings = useRef(0)
  useEffect(
    () => () => {
      closings.current += 1
    },
    [visible],
  )

  useEffect(() => {
    if (!opening) return
    if (!visible) return setOpening(null)
    const timer = setTimeout(() => open(opening), reduceMotionNow() ? 0 : OPEN_AFTER_MS)
    return () => clearTimeout(timer)
  }, [opening, visible, open])

  const join = useLatest(async (server: FoundServer) => {
    if (joining.id !== null) return
    const { id } = server
    const own = closings.current
    const isHere = () => own === closings.current
    const end = (error?: string) =>
      setJoining((now) => {
        if (now.id !== id) return now
        return { ...NOTHING, errors: error ? { ...now.errors, [id]: error } : now.errors }
      })
    setJoining(({ errors: { [id]: _old, ...errors } }) => ({ id, isDone: false, errors }))
    try {
      const answer = await useChannels.getState().joinPublic(id)
      tellJoined(answer)
      haptic('success')
      if (!isHere()) return end()
      setJoining((now) => ({ ...now, isDone: true }))
      setOpening(server)
    } catch (failure) {
      if (failure instanceof SessionOver) return
      haptic('error')
      const text = apiErrorText(failure, t('srv.error'), INVITE_ERRORS)
      if (isHere()) return end(text)
      toast(text)
      end()
    }
  })

  const forget = () => {
    setJoining(NOTHING)
    setOpening(null)
  }
  return { joining, join, forget }
}
