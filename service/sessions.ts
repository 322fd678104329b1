/*
 * Keeps the signed-in sessions in memory and works out a device's name from its user agent. A
 * token carries the session id in readable form; find uses that to pick the session and then
 * compares the whole token with the stored one. Renewing keeps the former token valid until the
 * new one is first used.
 */
import type { Device } from '@/core/protocol'
import type { Clock } from './clock'
import { randomText } from './secrets'
import type { Account } from './world'

export const TOKEN_INVALID = 'توکن نامعتبر'
export const SIGN_IN_NEEDED = 'احراز هویت الزامی است'

export type DeviceKind = Pick<Device, 'app' | 'os' | 'kind'>

export interface Session {
  id: number
  userId: number
  token: string
  /** Good until the new one is used: the answer that brought it may be lost. */
  formerToken: string | null
  device: DeviceKind
  ip: string
  lastActive: number
  /** Until then a new password needs no old one. */
  newPasswordUntil: number
}

/** Who is signed in, and with which token. */
export class Sessions {
  private readonly open = new Map<number, Session>()
  private lastId = 0

  constructor(private readonly clock: Clock) {}

  start(account: Account, device: DeviceKind, ip: string): Session {
    // Ids begin at 1 and clear does not reset them, so the 0 that find falls back to matches no
    // session.
    this.lastId += 1
    const session: Session = {
      id: this.lastId,
      userId: account.user.id,
      token: '',
      formerToken: null,
      device,
      ip,
      lastActive: this.clock.now(),
      newPasswordUntil: 0,
    }
    // The token contains the session's id, so it is made once the object exists.
    session.token = this.newToken(session, account)
    this.open.set(session.id, session)
    return session
  }

  find(token: string): Session | null {
    const session = this.open.get(readToken(token)?.sid ?? 0)
    if (!session) return null
    // First use of the new token proves that it arrived, and from then on the former one is
    // refused.
    if (token === session.token) session.formerToken = null
    else if (token !== session.formerToken) return null
    session.lastActive = this.clock.now()
    return session
  }

  /** Replaces the token; `ageMs` makes it look as old as that. */
  renew(session: Session, account: Account, ageMs = 0): string {
    session.formerToken = session.token
    session.token = this.newToken(session, account, ageMs)
    return session.token
  }

  ageMs(session: Session): number {
    // iat is in whole seconds: a token made at 5400 ms carries 5, so its age reads as 400 ms at
    // once.
    return this.clock.now() - (readToken(session.token)?.iat ?? 0) * 1000
  }

  end(session: Session): void {
    this.open.delete(session.id)
  }

  ofUser(userId: number): Session[] {
    return [...this.open.values()].filter((session) => session.userId === userId)
  }

  clear(): void {
    this.open.clear()
  }

  private newToken(session: Session, account: Account, ageMs = 0): string {
    // With the clock at 100000 and ageMs 30500, this gives 69, and the token then looks 31000 ms
    // old.
    const iat = Math.floor((this.clock.now() - ageMs) / 1000)
    const facts = { id: session.userId, sid: session.id, iat, tv: account.passwordVersion }
    // base64url has no dots, so splitting at dots finds the facts as the second part.
    return ['tavik', Buffer.from(JSON.stringify(facts)).toString('base64url'), randomText(24)].join('.')
  }
}

function readToken(token: string): { sid: number; iat: number } | null {
  try {
    const facts: unknown = JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString())
    // The cast checks nothing: sid or iat may be missing, hence the fallbacks to 0 in the callers.
    // Text that cannot be parsed gives null.
    return typeof facts === 'object' && facts !== null ? (facts as { sid: number; iat: number }) : null
  } catch {
    return null
  }
}

/** What the devices page calls the browser or app of a request. */
export function deviceOf(userAgent = ''): DeviceKind {
  const named = (names: [RegExp, string][]) => names.find(([pattern]) => pattern.test(userAgent))?.[1]
  // The first match wins, so order matters: Android agents also mention Linux, and iPhone ones
  // mention Mac OS.
  const os = named([
    [/Android/, 'Android'],
    [/iPhone|iPad/, 'iOS'],
    [/Windows/, 'Windows'],
    [/Mac OS/, 'macOS'],
    [/Linux/, 'Linux'],
  ])
  // Edge also names Chrome and Safari, and Chrome names Safari, so the more specific ones come
  // first.
  const browser = named([
    [/Edg\//, 'Edge'],
    [/Firefox\//, 'Firefox'],
    [/Chrome\//, 'Chrome'],
    [/Safari\//, 'Safari'],
  ])
  if (browser) return { app: browser, os: os ?? '', kind: 'browser' }
  // An agent that matches no browser, even an empty one, is taken for the phone app, with Android
  // as the default system.
  return { app: 'Tavik', os: os ?? 'Android', kind: 'phone' }
}
