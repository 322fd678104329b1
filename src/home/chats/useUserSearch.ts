import { useEffect, useState } from 'react'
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
    let isLatest = true
    const search = async () => {
      setSearching(true)
      const found = await api.searchUsers(query).catch(() => [])
      if (!isLatest) return
      setFound({ users: found, answeredTo: query })
      setSearching(false)
    }
    const wait = setTimeout(() => void search(), WAIT_MS)
    return () => {
      isLatest = false
      clearTimeout(wait)
    }
  }, [query])
  return { users, searching, answered: answeredTo === query }
}
