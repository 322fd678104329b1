import { MINUTE, type Clock } from '../base/clock'
import { refuseCode } from '../base/refusal'
import { randomText } from '../base/secrets'

/** How somebody proved who they are. */
export type SignInMethod = 'password' | 'code' | 'sms'

export const TICKET_S = 600

type TicketKind = 'two-factor' | 'reactivate' | 'restore' | 'signup'

interface Facts {
  userId?: number
  phone?: string
  method?: SignInMethod
}

/** Short-lived proofs that somebody already took a step of signing in. */
export class Tickets {
  private readonly tickets = new Map<string, { kind: TicketKind; facts: Facts; until: number }>()

  constructor(private readonly clock: Clock) {}

  make(kind: TicketKind, facts: Facts): string {
    const ticket = randomText()
    this.tickets.set(ticket, { kind, facts, until: this.clock.now() + (TICKET_S / 60) * MINUTE })
    return ticket
  }

  /** What the ticket stands for; an unknown or old one is refused with `expiredCode`. */
  read(kind: TicketKind, ticket: string, expiredCode = 'ticket_expired'): Facts {
    const held = this.tickets.get(ticket)
    if (held?.kind !== kind || held.until < this.clock.now()) refuseCode(expiredCode)
    return held.facts
  }

  drop(ticket: string): void {
    this.tickets.delete(ticket)
  }

  clear(): void {
    this.tickets.clear()
  }
}
