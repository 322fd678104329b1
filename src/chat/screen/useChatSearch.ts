import { useCallback, useEffect, useMemo, useState } from 'react'
import { askLater } from '@/core/askLater'
import type { SearchHit } from '@/core/protocol'
import { api } from '@/core/service/api'
import { readMessage } from '@/messaging/chats/chatRecords'
import { isCleared } from '@/messaging/messages/messageListRules'
import { hideKeyboardOnBack } from '@/ui/fields/keyboardBack'
import { useBackWhile } from '@/ui/useBackWhile'
import { useClearedMark } from './useWritingTarget'

const DELAY_MS = 300

interface Found {
  /** What it answers. */
  query: string
  hits: SearchHit[]
  failed: boolean
}

export interface ChatSearch {
  open: boolean
  text: string
  /** null until an answer came for what is being searched. */
  hits: SearchHit[] | null
  /** There are none because nobody could look. */
  failed: boolean
  /** The answer for the text is on its way. */
  loading: boolean
  setText: (text: string) => void
  toggle: () => void
  close: () => void
}

/** The search of a chat, which asks the service a moment after the last letter. */
export function useChatSearch(id: number): ChatSearch {
  const [open, setOpen] = useState(false)
  const [text, setText] = useState('')
  const [found, setFound] = useState<Found | null>(null)
  const mark = useClearedMark(id)
  const query = text.trim()

  useEffect(() => {
    if (!open || !query) return setFound(null)
    const search = () =>
      api.searchMessages(id, query).then(
        (hits) => ({ query, hits: hits.flatMap((hit) => readMessage(hit, id) ?? []), failed: false }),
        () => ({ query, hits: [], failed: true }),
      )
    return askLater(DELAY_MS, search, setFound)
  }, [id, open, query])

  const close = useCallback(() => {
    setOpen(false)
    setText('')
  }, [])
  const toggle = useCallback(() => (open ? close() : setOpen(true)), [open, close])

  const stepBack = useCallback(() => void (hideKeyboardOnBack() || close()), [close])
  useBackWhile(open, stepBack)

  const hits = useMemo(() => found?.hits.filter((hit) => !isCleared(hit, mark)) ?? null, [found, mark])
  const failed = found?.failed ?? false
  const loading = open && query !== '' && found?.query !== query
  return useMemo(
    () => ({ open, text, hits, failed, loading, setText, toggle, close }),
    [open, text, hits, failed, loading, toggle, close],
  )
}
