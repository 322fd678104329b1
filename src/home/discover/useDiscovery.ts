import { useEffect, useState } from 'react'
import type { FoundServer } from '@/core/protocol'
import { apiErrorText } from '@/core/serverErrorText'
import { sessionGuard } from '@/core/sessionGuard'
import { INVITE_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { haptic } from '@/ui/haptics'
import { reduceMotionNow } from '@/ui/motion'
import { toast } from '@/ui/toast'
import { useLatest } from '@/ui/usePresence'
import { tellJoined } from '../tellJoined'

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
  const isVisible = useLatest(() => visible)
  const open = useLatest(onOpen)

  useEffect(() => {
    if (!opening) return
    if (!visible) return setOpening(null)
    const timer = setTimeout(() => open(opening), reduceMotionNow() ? 0 : OPEN_AFTER_MS)
    return () => clearTimeout(timer)
  }, [opening, visible, open])

  const join = useLatest(async (server: FoundServer) => {
    if (joining.id !== null) return
    const { id } = server
    const isCurrent = sessionGuard()
    setJoining(({ errors: { [id]: _old, ...errors } }) => ({ id, isDone: false, errors }))
    try {
      const answer = await useChannels.getState().joinPublic(id)
      if (!isCurrent()) return
      tellJoined(answer)
      haptic('success')
      if (!isVisible()) return setJoining(NOTHING)
      setJoining((now) => ({ ...now, isDone: true }))
      setOpening(server)
    } catch (failure) {
      if (!isCurrent()) return
      haptic('error')
      const text = apiErrorText(failure, t('srv.error'), INVITE_ERRORS)
      if (!isVisible()) toast(text)
      setJoining(({ errors }) => ({
        ...NOTHING,
        errors: isVisible() ? { ...errors, [id]: text } : errors,
      }))
    }
  })

  const forget = () => {
    setJoining(NOTHING)
    setOpening(null)
  }
  return { joining, join, forget }
}
