import { useEffect, useState } from 'react'
import { api } from '@/core/api'
import type { Person } from '@/core/protocol'

export const USER_QUERY_MIN = 2
const WAIT_MS = 300

/** People of the service whose names match. What a query found stays until the next one has answered. */
export function useUserSearch(query: string): { users: readonly Person[]; searching: boolean } {
  const [users, setUsers] = useState<readonly Person[]>([])
  const [searching, setSearching] = useState(false)

  useEffect(() => {
    if (query.length < USER_QUERY_MIN) return
    let isLatest = true
    const search = async () => {
      setSearching(true)
      const found = await api.searchUsers(query).catch(() => [])
      if (!isLatest) return
      setUsers(found)
      setSearching(false)
    }
    const wait = setTimeout(() => void search(), WAIT_MS)
    return () => {
      isLatest = false
      clearTimeout(wait)
    }
  }, [query])
  return { users, searching }
}
