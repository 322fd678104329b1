import { useCallback, useMemo, useState } from 'react'
import { toggleInSet } from '@/chat/message-menu/messageMenuRules'
import { toggleAllInSet } from '@/chat/texts/albumRules'
import type { Message } from '@/messaging/messages/records'
import { useBackWhile } from '@/ui/useBackWhile'

const NONE: ReadonlySet<number> = new Set()

/** The selection of a list, without the rows that have left it. */
export function useRowSelection(data: readonly Message[]) {
  const [held, setHeld] = useState(NONE)

  const selected = useMemo(() => {
    if (!held.size) return NONE
    const present = data.filter((row) => held.has(row.id)).map((row) => row.id)
    return present.length === held.size ? held : new Set(present)
  }, [held, data])
  const selecting = selected.size > 0
  const selectedMessages = useMemo(
    () => (selecting ? data.filter((row) => selected.has(row.id)).toReversed() : []),
    [data, selected, selecting],
  )

  const clearSelect = useCallback(() => setHeld(NONE), [])
  const startSelect = useCallback(
    (ids: number | readonly number[]) => setHeld(new Set(typeof ids === 'number' ? [ids] : ids)),
    [],
  )
  const toggleSelect = useCallback((row: Message) => setHeld((old) => toggleInSet(old, row.id)), [])
  const toggleSelectMany = useCallback(
    (ids: readonly number[]) => setHeld((old) => toggleAllInSet(old, ids)),
    [],
  )

  useBackWhile(selecting, clearSelect)

  return { selected, selecting, selectedMessages, startSelect, toggleSelect, toggleSelectMany, clearSelect }
}
