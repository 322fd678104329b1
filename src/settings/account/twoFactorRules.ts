/** What the two-factor screen shows. The service decides where each step leads. */
export type TwoFactorStep =
  | { kind: 'status' | 'renew' | 'disable' }
  /** `expired`: the key before this one ran out. */
  | { kind: 'password'; expired: boolean }
  | { kind: 'scan'; secret: string; uri: string; expired: boolean }
  /** `done`: said once the codes are saved. */
  | { kind: 'codes'; codes: readonly string[]; done: 'twofa.turnedOn' | 'twofa.newCodes' }

/** An authenticator's key in groups of four, for the eye only. */
export const groupKey = (key: string | null | undefined): string =>
  (key ?? '')
    .replace(/\s/g, '')
    .toUpperCase()
    .match(/.{1,4}/g)
    ?.join(' ') ?? ''

const RECOVERY_MAX = 32
const RECOVERY_MIN = 6

export const cleanRecovery = (text: string): string => text.replace(/\s/g, '').slice(0, RECOVERY_MAX)

export const recoveryUsable = (code: string): boolean => code.length >= RECOVERY_MIN
