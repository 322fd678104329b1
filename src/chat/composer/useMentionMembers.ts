import { useCallback, useState } from 'react'
import type { MinuteCache } from '@/core/minuteCache'
import type { ServerRole } from '@/core/protocol'
import type { MentionMember } from '@/messaging/messages/mentionRules'
import { useLatest } from '@/ui/useLatest'

/** Whom the user may mention. */
export interface MentionSource {
  /** Empty until loaded. */
  members: readonly MentionMember[]
  roles: readonly ServerRole[]
  /** "everyone" and "here" may be offered. */
  everyone: boolean
  /** So may roles that are not for everyone to mention. */
  anyRole: boolean
  /** Asks for the members; called for every new "@". */
  load: () => void
}

interface Held {
  key: string
  members: readonly MentionMember[]
}

const NOBODY: readonly MentionMember[] = []

/** The members under a key of the cache; they come only after somebody called `load`. */
export function useMentionMembers(
  key: string | null,
  cache: MinuteCache<string, MentionMember[]>,
  fetch: () => Promise<MentionMember[]>,
): Pick<MentionSource, 'members' | 'load'> {
  const [held, setHeld] = useState<Held | null>(null)
  const keyNow = useLatest(() => key)
  const fetchNow = useLatest(fetch)

  const load = useCallback(() => {
    const asked = keyNow()
    if (!asked) return
    const take = (members: readonly MentionMember[]) => {
      if (keyNow() !== asked) return
      setHeld((old) => (old?.key === asked && old.members === members ? old : { key: asked, members }))
    }
    // Without members the list still offers the rest, and the next "@" asks again.
    cache.load(asked, fetchNow).then(take, () => {})
  }, [cache, keyNow, fetchNow])

  return { members: held && held.key === key ? held.members : NOBODY, load }
}
