let tempPassword: string | null = null

/** Keeps the password just signed in with, so that the forced change need not ask for it again. */
export function holdTempPassword(password: string | null): void {
  tempPassword = password || null
}

export function takeTempPassword(): string | null {
  const held = tempPassword
  tempPassword = null
  return held
}
