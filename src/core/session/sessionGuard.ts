let generation = 0

/** Called whenever the signed-in session changes: everything asked before it is void. */
export function newSession(): void {
  generation += 1
}

/**
 * Notes the current session. The answer tells later, after a wait, whether it is still the same one; if
 * not, the result must be dropped.
 */
export function sessionGuard(): () => boolean {
  const noted = generation
  return () => noted === generation
}
