/** The push host hears of sign-outs and new tokens here, so that the stores need not know it. */

type SignOutHook = (token: string | null, userId: number | null) => void

let signOutHook: SignOutHook | null = null
let tokenChangedHook: (() => void) | null = null

export function setPushSignOutHook(hook: SignOutHook): void {
  signOutHook = hook
}

export function setPushTokenChangedHook(hook: () => void): void {
  tokenChangedHook = hook
}

/** Called with what the account still has, before it is removed from this device. */
export function pushBeforeSignOut(token: string | null, userId: number | null = null): void {
  try {
    signOutHook?.(token, userId)
  } catch {
    // Signing out goes on.
  }
}

export function pushAuthTokenChanged(): void {
  try {
    tokenChangedHook?.()
  } catch {
    // The new token is kept all the same.
  }
}
