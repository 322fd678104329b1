import { useCallback, useState } from 'react'
import type { Person } from '@/core/protocol'

export interface Picks {
  /** In the order in which they were picked. */
  ids: readonly number[]
  toggle: (friend: Person) => void
  clear: () => void
}

/** The friends that are picked for a group. */
export function usePicks(): Picks {
  const [ids, setIds] = useState<readonly number[]>([])
  const toggle = useCallback(({ id }: Person) => {
    setIds((held) => (held.includes(id) ? held.filter((one) => one !== id) : [...held, id]))
  }, [])
  const clear = useCallback(() => setIds([]), [])
  return { ids, toggle, clear }
}
