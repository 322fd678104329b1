import { useEffect, useState } from 'react'
import { readOwnedServers, type RemovalMode } from '@/auth/removalRules'
import type { RemovalState } from '@/core/protocol'
import { api } from '@/core/service/api'

const GRACE_DAYS = 14
const NO_OBSTACLES: RemovalState = { ownedServers: [], isAdmin: false, graceDays: GRACE_DAYS }

/**
 * What stands in the way of a deletion; null until the service has told. Without an answer the deletion is
 * offered, and its refusal tells.
 */
export function useRemovalState(mode: RemovalMode) {
  const [info, setInfo] = useState(mode === 'disable' ? NO_OBSTACLES : null)
  useEffect(() => {
    if (mode === 'disable') return
    let shown = true
    const take = ({ ownedServers, isAdmin, graceDays }: Partial<RemovalState>) => {
      if (!shown) return
      setInfo({
        ownedServers: Array.isArray(ownedServers) ? readOwnedServers(ownedServers) : [],
        isAdmin: isAdmin === true,
        graceDays: Number(graceDays) || GRACE_DAYS,
      })
    }
    api.accountRemovalInfo().then(take, () => take({}))
    return () => {
      shown = false
    }
  }, [mode])
  return [info, setInfo] as const
}
