import type { Device } from '@/core/protocol'
import type { Clock } from '../base/clock'
import type { Options } from '../base/options'
import { randomText } from '../base/secrets'
import type { Account } from '../base/world'

export const TOKEN_INVALID = 'توکن نامعتبر'
export const SIGN_IN_NEEDED = 'احراز هویت الزامی است'

export type DeviceKind = Pick<Device, 'app' | 'os' | 'kind'>

export interface Session {
  id: number
  userId: number
  token: string
  /** Good until the new one is used: the answer that brought it may be lost. */
  formerToken: string | null
  issuedAt: number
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

  constructor(
    private readonly clock: Clock,
    private readonly options: () => Options,
  ) {}

  start(account: Account, device: DeviceKind, ip: string): Session {
    this.lastId += 1
    const session: Session = {
      id: this.lastId,
      userId: account.user.id,
      token: '',
      formerToken: null,
      issuedAt: 0,
      device,
      ip,
      lastActive: this.clock.now(),
      newPasswordUntil: 0,
    }
    this.giveToken(session, account)
    this.open.set(session.id, session)
    return session
  }

  find(token: string): Session | null {
    for (const session of this.open.values()) {
      if (token !== session.token && token !== session.formerToken) continue
      if (token === session.token) session.formerToken = null
      session.lastActive = this.clock.now()
      return session
    }
    return null
  }

  renew(session: Session, account: Account): string {
    // While there is a former one, nobody has got the one after it.
    session.formerToken = this.options().keepsFormerToken ? (session.formerToken ?? session.token) : null
    this.giveToken(session, account)
    return session.token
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

  save(): string {
    return JSON.stringify([...this.open.values()])
  }

  restore(saved: string): void {
    for (const session of JSON.parse(saved) as Session[]) {
      this.open.set(session.id, session)
      this.lastId = Math.max(this.lastId, session.id)
    }
  }

  private giveToken(session: Session, account: Account): void {
    const { tokenAgeMs } = this.options()
    session.issuedAt = this.clock.now() - (tokenAgeMs ?? 0)
    const iat = tokenAgeMs === null ? undefined : Math.floor(session.issuedAt / 1000)
    const facts = JSON.stringify({ id: session.userId, iat, tv: account.passwordVersion })
    session.token = ['tavik', Buffer.from(facts).toString('base64url'), randomText(24)].join('.')
  }
}

/** What the devices page calls the browser or app of a request. */
export function deviceOf(userAgent = ''): DeviceKind {
  const named = (names: [RegExp, string][]) => names.find(([pattern]) => pattern.test(userAgent))?.[1]
  const os = named([
    [/Android/, 'Android'],
    [/iPhone|iPad/, 'iOS'],
    [/Windows/, 'Windows'],
    [/Mac OS/, 'macOS'],
    [/Linux/, 'Linux'],
  ])
  const browser = named([
    [/Edg\//, 'Edge'],
    [/Firefox\//, 'Firefox'],
    [/Chrome\//, 'Chrome'],
    [/Safari\//, 'Safari'],
  ])
  if (browser) return { app: browser, os: os ?? '', kind: 'browser' }
  return { app: 'Tavik', os: os ?? 'Android', kind: 'phone' }
}
