/**
 * The token of each account, wherever the account is just now: in front, held, or on its way between the two.
 * An answer of the service may renew it at any time, so nobody keeps one: who needs it asks here.
 */
const tokens = new Map<number, string>()
let inFront: number | null = null
let store: (userId: number) => Promise<void> = async () => {}

export const tokenOf = (userId: number | null): string | null =>
  (userId !== null && tokens.get(userId)) || null

/** Whom requests and the connection speak for; null for nobody. */
export const accountInFront = (): number | null => inFront

export function bringToFront(userId: number | null): void {
  inFront = userId
}

/** Of the account in front. */
export const getAuthToken = (): string | null => tokenOf(inFront)

/** From a sign-in, or from the store. */
export function holdToken(userId: number, token: string): void {
  tokens.set(userId, token)
}

export function dropToken(userId: number): void {
  tokens.delete(userId)
}

export function storeTokensWith(write: (userId: number) => Promise<void>): void {
  store = write
}

/**
 * Gives the account a new token in place of the one that asked for it; null takes the place of any. Resolves
 * once it is stored; false when the account has another token by now, or has gone.
 */
export async function renewToken(userId: number, asked: string | null, token: string): Promise<boolean> {
  const held = tokens.get(userId)
  if (!held || (asked !== null && held !== asked)) return false
  tokens.set(userId, token)
  await store(userId).catch(() => {})
  return true
}
