/** 0 for no password, else 1 to 4. */
export function passwordStrength(password: string): number {
  if (!password) return 0
  const points = [
    password.length >= 8,
    password.length >= 12,
    /[a-z]/.test(password) && /[A-Z]/.test(password),
    /[0-9]/.test(password),
    /[^A-Za-z0-9]/.test(password),
  ].filter(Boolean).length
  return Math.min(4, Math.max(1, password.length < 8 ? points - 1 : points))
}
