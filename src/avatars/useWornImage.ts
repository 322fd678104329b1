import { useState } from 'react'
import { absoluteUrl } from '@/core/serverAddress'
import { useWornItem } from '@/messaging/people/shopItems'

/** The image of what a user wears in a slot; nothing once it failed to load, until the user wears another. */
export function useWornImage(userId: number | null | undefined, kind: 'deco' | 'plate' | 'effect') {
  const [failed, setFailed] = useState<string | null>(null)
  const address = absoluteUrl(useWornItem(userId, kind)?.s)
  return address && address !== failed ? { uri: address, onError: () => setFailed(address) } : null
}
