import { useEffect, useState } from 'react'
import { useAuthOptions } from '@/auth/flow/authOptions'
import { AUTH_OPTIONS_FALLBACK } from '@/auth/signInRules'
import type { AuthOptions } from '@/core/protocol'

const PATIENCE_MS = 4000

/** Asks again each time the screen is shown; `ready` once there is an answer, or the wait grew too long. */
export function useSignInOptions(): { ready: boolean; options: AuthOptions } {
  const options = useAuthOptions((state) => state.options)
  const loaded = useAuthOptions((state) => state.loaded)
  const [waitedLong, setWaitedLong] = useState(false)
  useEffect(() => {
    void useAuthOptions.getState().refresh()
    const timer = setTimeout(() => setWaitedLong(true), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])
  return { ready: loaded || waitedLong, options: options ?? AUTH_OPTIONS_FALLBACK }
}
