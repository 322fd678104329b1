import { useState } from 'react'

/** The key of a page that must come back after its process has died: Android loads nothing where one did. */
export function usePageKey(): { key: number; renew: () => void } {
  const [key, setKey] = useState(0)
  return { key, renew: () => setKey((before) => before + 1) }
}
