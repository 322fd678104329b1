import { useCallback, useMemo, useRef, useState } from 'react'
import type { PhoneKey } from '@/messaging/people/phoneBookRules'
import { inviteFlow } from './inviteFlow'

interface Invites {
  invited: ReadonlySet<PhoneKey>
  /** Whose invitation is on its way. */
  running: PhoneKey | null
  invite: (phone: PhoneKey) => Promise<void>
}

/** The invitations sent from a screen, one at a time. */
export function useInvites(): Invites {
  const [invited, setInvited] = useState<ReadonlySet<PhoneKey>>(new Set())
  const [running, setRunning] = useState<PhoneKey | null>(null)
  const busy = useRef(false)

  const invite = useCallback(async (phone: PhoneKey) => {
    if (busy.current) return
    busy.current = true
    setRunning(phone)
    const isTaken = await inviteFlow(phone)
    busy.current = false
    setRunning(null)
    if (isTaken) setInvited((held) => new Set(held).add(phone))
  }, [])
  return useMemo(() => ({ invited, running, invite }), [invited, running, invite])
}

export function inviteState({ invited, running }: Invites, phone: PhoneKey): 'free' | 'running' | 'invited' {
  if (invited.has(phone)) return 'invited'
  return running === phone ? 'running' : 'free'
}
