import { cleanPhoneInput } from '@/auth/signInRules'
import type { Challenge, SignupTicket } from '@/core/protocol'

export type PhoneStage = 'phone' | 'code' | 'choice' | 'link' | 'profile' | 'abroad'

export interface PhoneFlow {
  stage: PhoneStage
  phone: string
  /** The code that was sent last. */
  challenge: Challenge | null
  /** The confirmed number, which no account has yet. */
  ticket: SignupTicket | null
  message: string | null
}

export type PhoneEvent =
  | { type: 'typed'; phone: string }
  | { type: 'told'; message: string | null }
  | { type: 'went'; to: PhoneStage }
  | { type: 'codeSent'; challenge: Challenge }
  | { type: 'confirmed'; ticket: SignupTicket }
  | { type: 'ticketGone'; message: string }
  | { type: 'inviteNeeded'; message: string }

export const PHONE_START: PhoneFlow = {
  stage: 'phone',
  phone: '',
  challenge: null,
  ticket: null,
  message: null,
}

export function phoneFlow(flow: PhoneFlow, event: PhoneEvent): PhoneFlow {
  switch (event.type) {
    case 'typed':
      return { ...flow, phone: cleanPhoneInput(event.phone), message: null }
    case 'told':
      return { ...flow, message: event.message }
    case 'went':
      if (event.to === 'phone') return { ...PHONE_START, phone: flow.phone }
      return { ...flow, stage: event.to, message: null }
    case 'codeSent':
      return { ...flow, stage: 'code', challenge: event.challenge, ticket: null, message: null }
    case 'confirmed':
      return { ...flow, stage: 'choice', ticket: event.ticket, message: null }
    case 'ticketGone':
      return { ...PHONE_START, phone: flow.phone, message: event.message }
    case 'inviteNeeded': {
      const ticket = flow.ticket && { ...flow.ticket, canCreate: false }
      return { ...flow, stage: 'choice', ticket, message: event.message }
    }
  }
}

/** Where the back key leads; null out of the door. */
export function stageBefore(stage: PhoneStage): PhoneStage | null {
  if (stage === 'phone') return null
  return stage === 'link' || stage === 'profile' ? 'choice' : 'phone'
}
