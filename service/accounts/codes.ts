import type { Challenge, CodeChannel } from '@/core/protocol'
import { HOUR, MINUTE, type Clock } from '../base/clock'
import type { Options } from '../base/options'
import { refuseCode } from '../base/refusal'
import { randomDigits, randomText } from '../base/secrets'
import { plainDigits } from './accounts'

const LIFETIME_MS = 5 * MINUTE
const TRIES = 5
const CODES_AN_HOUR = 8

export type CodePurpose = 'login' | 'phone' | 'contact'

export interface CodeRequest {
  purpose: CodePurpose
  via: CodeChannel
  /** A number, or the account that reads its official chat. */
  phone: string | null
  userId: number | null
  email?: string | null
}

interface SentCode extends CodeRequest {
  code: string
  sentAt: number
  wrong: number
  used: boolean
}

/** One-time codes: sent, counted, checked. */
export class Codes {
  private readonly sent = new Map<string, SentCode>()

  constructor(
    private readonly clock: Clock,
    private readonly options: () => Options,
    /** Hears every code, for whoever tries the service by hand. */
    private readonly announce: (code: string, way: string) => void = () => undefined,
  ) {}

  /** Makes a code; whoever asked for it delivers it. */
  make(request: CodeRequest): { challenge: Challenge; code: string } {
    const earlier = this.sentLike(request)
    const waitS = this.waitS(earlier.at(-1))
    if (waitS > 0) refuseCode('otp_wait', { retryAfterS: waitS })
    const anHourAgo = this.clock.now() - HOUR
    if (earlier.filter(({ sentAt }) => sentAt > anHourAgo).length >= CODES_AN_HOUR) refuseCode('otp_too_many')
    const challengeId = randomText()
    const code = randomDigits(6)
    this.sent.set(challengeId, { ...request, code, sentAt: this.clock.now(), wrong: 0, used: false })
    const to = addressOf(request)
    this.announce(code, `${request.via} ${request.phone ?? to}`)
    return { challenge: { challengeId, to, resendInS: this.options().codeWaitS }, code }
  }

  /** Whom the code was for. A wrong one counts against it. */
  check(purpose: CodePurpose, challengeId: string, typed: string): CodeRequest {
    const sent = this.sent.get(challengeId)
    if (!sent || sent.purpose !== purpose) refuseCode('otp_unknown')
    if (sent.used) refuseCode('otp_used')
    if (this.clock.now() > sent.sentAt + LIFETIME_MS) refuseCode('otp_expired')
    if (sent.wrong >= TRIES) refuseCode('otp_attempts')
    const code = plainDigits(typed)
    if (code !== sent.code && code !== this.options().demoCode) {
      sent.wrong += 1
      refuseCode('otp_wrong')
    }
    sent.used = true
    return sent
  }

  /** The last code for a number or account, for tests. */
  last(target: string | number): string | null {
    const fitting = [...this.sent.values()].filter((sent) => sent.phone === target || sent.userId === target)
    return fitting.at(-1)?.code ?? null
  }

  clear(): void {
    this.sent.clear()
  }

  private sentLike(request: CodeRequest): SentCode[] {
    return [...this.sent.values()].filter(
      (sent) =>
        sent.purpose === request.purpose && sent.phone === request.phone && sent.userId === request.userId,
    )
  }

  private waitS(last: SentCode | undefined): number {
    if (!last || last.used) return 0
    return Math.ceil((last.sentAt - this.clock.now()) / 1000) + this.options().codeWaitS
  }
}

/** Where a code went, as far as a stranger may know it. */
function addressOf({ via, phone, email }: CodeRequest): string {
  if (via === 'app') return 'Tavik'
  return via === 'email' ? (email ?? '').replace(/^(.)[^@]*/, '$1***') : hiddenPhone(phone ?? '')
}

function hiddenPhone(phone: string): string {
  const local = phone.replace(/^\+98/, '0')
  return `${local.slice(0, 4)}***${local.slice(-4)}`
}
