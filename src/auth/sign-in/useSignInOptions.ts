import { useEffect } from 'react'
import { useAuthOptions } from '@/auth/flow/authOptions'
import { AUTH_OPTIONS_FALLBACK } from '@/auth/signInRules'
import type { AuthOptions } from '@/core/protocol'
import { useWaited } from '@/ui/useSettled'

const PATIENCE_MS = 4000

/** Asks again each time the screen is shown; `ready` once there is an answer, or the wait grew too long. */
export function useSignInOptions(): { ready: boolean; options: AuthOptions } {
  const options = useAuthOptions((state) => state.options)
  const loaded = useAuthOptions((state) => state.loaded)
  const waitedLong = useWaited(PATIENCE_MS)
  useEffect(() => void useAuthOptions.getState().refresh(), [])
  return { ready: loaded || waitedLong, options: options ?? AUTH_OPTIONS_FALLBACK }
}
