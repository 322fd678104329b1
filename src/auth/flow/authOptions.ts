import { create } from 'zustand'
import { AUTH_OPTIONS_FALLBACK } from '@/auth/signInRules'
import { pause } from '@/core/pause'
import type { AuthOptions } from '@/core/protocol'
import { api } from '@/core/service/api'

const SECOND_TRY_MS = 1500

interface AuthOptionsState {
  /** null until the service, or the fallback in its place, has answered. */
  options: AuthOptions | null
  /** A refresh has ended, whether it worked or not. */
  loaded: boolean
  /** Never fails; joins a refresh under way. */
  refresh(): Promise<void>
}

const askTwice = () => api.authOptions().catch(() => pause(SECOND_TRY_MS).then(api.authOptions))

let refreshing: Promise<void> | null = null

/** The ways in that the service offers. */
export const useAuthOptions = create<AuthOptionsState>()((set, get) => {
  async function load(): Promise<void> {
    const offered = await askTwice().catch(() => get().options)
    set({ options: { ...AUTH_OPTIONS_FALLBACK, ...offered }, loaded: true })
  }
  return {
    options: null,
    loaded: false,
    refresh() {
      refreshing ??= load().finally(() => {
        refreshing = null
      })
      return refreshing
    },
  }
})
