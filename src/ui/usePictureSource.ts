import { useState } from 'react'
import { create } from 'zustand'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { registerSocketHandlers } from '@/core/service/socket'

/** How often the app has got a connection. */
const useConnects = create<{ count: number }>(() => ({ count: 0 }))
registerSocketHandlers({ connect: () => useConnects.setState(({ count }) => ({ count: count + 1 })) })

/**
 * A picture of the service for `Picture`; null when there is none, or when this one has failed to load. With the
 * next connection it is asked for again: it may have lacked nothing but the line.
 */
export function usePictureSource(path: string | null | undefined) {
  const [failed, setFailed] = useState<{ uri: string; connects: number } | null>(null)
  const isLost = useConnects(({ count }) => count === failed?.connects)
  const uri = absoluteUrl(path)
  if (!uri || (isLost && uri === failed?.uri)) return null
  return { uri, onError: () => setFailed({ uri, connects: useConnects.getState().count }) }
}
