import { useEffect, useState } from 'react'
import { askLater } from '@/core/askLater'
import type { Person } from '@/core/protocol'
import { api } from '@/core/service/api'

export const USER_QUERY_MIN = 2
const WAIT_MS = 300

interface UserSearch {
  /** What a query found stays until the next one has answered. */
  users: readonly Person[]
  searching: boolean
  /** Whether they belong to this query. */
  answered: boolean
}

/** People of the service whose names match. */
export function useUserSearch(query: string): UserSearch {
  const [{ users, answeredTo }, setFound] = useState<{ users: readonly Person[]; answeredTo: string }>({
    users: [],
    answeredTo: '',
  })
  const [searching, setSearching] = useState(false)

  useEffect(() => {
    if (query.length < USER_QUERY_MIN) return
    const search = () => {
      setSearching(true)
      return api.searchUsers(query).catch(() => [])
    }
    return askLater(WAIT_MS, search, (users) => {
      setFound({ users, answeredTo: query })
      setSearching(false)
    })
  }, [query])
  return { users, searching, answered: answeredTo === query }
}
