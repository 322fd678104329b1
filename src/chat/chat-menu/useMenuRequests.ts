import { useMemo, useState } from 'react'
import type { Conversation } from '@/messaging/messages/records'
import type { GoneKind } from './chatMenuRules'

export interface PersonToBlock {
  id: number
  name: string
  username: string
}

export interface GoneRequest {
  conv: Pick<Conversation, 'id' | 'name'>
  kind: GoneKind
}

interface Requests {
  blocking: PersonToBlock | null
  leaving: GoneRequest | null
  clearing: Conversation | null
}

const NONE: Requests = { blocking: null, leaving: null, clearing: null }

export interface MenuRequests extends Requests {
  ask: (request: Partial<Requests>) => void
  close: () => void
}

/** What the menu of a chat waits to have confirmed. */
export function useMenuRequests(): MenuRequests {
  const [requests, setRequests] = useState(NONE)
  return useMemo(
    () => ({
      ...requests,
      ask: (request) => setRequests({ ...NONE, ...request }),
      close: () => setRequests(NONE),
    }),
    [requests],
  )
}
