import { useState } from 'react'
import { absoluteUrl } from '@/core/service/serviceAddress'

/** A picture of the service for `Picture`; null when there is none, or when this one has failed to load. */
export function usePictureSource(path: string | null | undefined) {
  const [failed, setFailed] = useState<string | null>(null)
  const uri = absoluteUrl(path)
  return uri && uri !== failed ? { uri, onError: () => setFailed(uri) } : null
}
