import { useCallback, useMemo, useState } from 'react'
import type { Person } from '@/core/protocol'

export interface Picks {
  /** In the order in which they were picked. */
  people: readonly Person[]
  ids: readonly number[]
  toggle: (friend: Person) => void
  clear: () => void
}

/** The friends that are picked for a group. */
export function usePicks(): Picks {
  const [people, setPeople] = useState<readonly Person[]>([])
  const ids = useMemo(() => people.map(({ id }) => id), [people])
  const toggle = useCallback((friend: Person) => {
    setPeople((held) => {
      const others = held.filter(({ id }) => id !== friend.id)
      return others.length < held.length ? others : [...held, friend]
    })
  }, [])
  const clear = useCallback(() => setPeople([]), [])
  return { people, ids, toggle, clear }
}
