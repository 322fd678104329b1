import { useEffect, useState } from 'react'
import { askLater } from '@/core/askLater'
import type { Person } from '@/core/protocol'
import { api } from '@/core/service/api'
import { useChat } from '@/messaging/chats/chatStore'

const QUERY_MIN = 2
const WAIT_MS = 300

interface FoundPeople {
  /** While the user types on, what a query found stays until the next one has answered. */
  users: readonly Person[]
  searching: boolean
  failed: boolean
}

const NOTHING = { users: [] as readonly Person[], askedFor: '', failed: false }

/** People of the service whose names match; null once it is known that there are none, and for a short query. */
export function useUserSearch(query: string): FoundPeople | null {
  const [{ users, askedFor, failed }, setFound] = useState(NOTHING)
  const [searching, setSearching] = useState(false)
  const connected = useChat((state) => state.socketConnected)
  const isShort = query.length < QUERY_MIN
  const answered = askedFor === query
  const isKnown = answered && !failed
  if (isShort && askedFor !== '') setFound(NOTHING)

  // What failed is asked again once the line is back.
  useEffect(() => {
    if (isKnown || isShort) return
    const search = () => {
      setSearching(true)
      return api.searchUsers(query).catch(() => null)
    }
    return askLater(WAIT_MS, search, (found) => {
      setFound({ users: found ?? [], askedFor: query, failed: found === null })
      setSearching(false)
    })
  }, [query, isShort, isKnown, connected])
  if (isShort || (isKnown && users.length === 0)) return null
  return { users, searching, failed: answered && failed }
}
