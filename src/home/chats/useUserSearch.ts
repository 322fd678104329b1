import { useEffect, useState } from 'react'
import { askLater } from '@/core/askLater'
import type { Person } from '@/core/protocol'
import { api } from '@/core/service/api'
import { useChat } from '@/messaging/chats/chatStore'

export const USER_QUERY_MIN = 2
const WAIT_MS = 300

interface UserSearch {
  /** While the user types on, what a query found stays until the next one has answered. */
  users: readonly Person[]
  searching: boolean
  /** Whether they belong to this query. */
  answered: boolean
  failed: boolean
}

const NOTHING = { users: [] as readonly Person[], askedFor: '', failed: false }

/** People of the service whose names match. */
export function useUserSearch(query: string): UserSearch {
  const [{ users, askedFor, failed }, setFound] = useState(NOTHING)
  const [searching, setSearching] = useState(false)
  const connected = useChat((state) => state.socketConnected)
  const answered = askedFor === query
  const isKnown = answered && !failed
  if (query.length < USER_QUERY_MIN && askedFor !== '') setFound(NOTHING)

  // What failed is asked again once the line is back.
  useEffect(() => {
    if (isKnown || query.length < USER_QUERY_MIN) return
    const search = () => {
      setSearching(true)
      return api.searchUsers(query).catch(() => null)
    }
    return askLater(WAIT_MS, search, (found) => {
      setFound({ users: found ?? [], askedFor: query, failed: found === null })
      setSearching(false)
    })
  }, [query, isKnown, connected])
  return { users, searching, answered, failed: answered && failed }
}
