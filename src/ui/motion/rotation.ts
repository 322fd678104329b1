import { useEffect } from 'react'
import { setRotation } from '@/platform/screen/screenRotation'

const owners = new Set<string>()

/** The phone may turn sideways while anybody allows it; each owner takes back only what it gave. */
export function allowRotation(isAllowed: boolean, owner = ''): void {
  const wasFree = owners.size > 0
  if (isAllowed) owners.add(owner)
  else owners.delete(owner)
  const isFree = owners.size > 0
  if (isFree !== wasFree) setRotation(isFree)
}

/** The same for as long as a screen is there. */
export function useRotation(isAllowed: boolean, owner?: string): void {
  useEffect(() => {
    allowRotation(isAllowed, owner)
    return () => allowRotation(false, owner)
  }, [isAllowed, owner])
}
