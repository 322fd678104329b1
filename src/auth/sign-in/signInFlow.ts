import type { OpenGate, SignInReply, StageHead } from '@/auth/flow/flowKit'

/** The door is the phone number where codes can be texted, and the password elsewhere. */
export type Stage = 'door' | 'code' | 'forgot' | 'register'

export interface PasswordEntry {
  identifier: string
  password: string
}

interface SignInFlow {
  stage: Stage
  /** The password form was chosen at the door, or written in. */
  byPassword: boolean
  entry: PasswordEntry
  /** What is wrong with the password form. */
  error: string | null
  /** Makes each entry into a stage a fresh one. */
  visit: number
  gate: OpenGate | null
  /** Signed in by a code, and not entered yet: a new password may be chosen first. */
  renewing: SignInReply | null
  reported: { content: string; head: StageHead } | null
}

export type SignInEvent =
  | { type: 'typed'; entry: Partial<PasswordEntry> }
  | { type: 'refused'; error: string | null }
  | { type: 'went'; to: Stage }
  | { type: 'usePassword'; identifier?: string }
  | { type: 'usePhone' }
  | { type: 'gateOpened'; gate: OpenGate }
  | { type: 'gateClosed' }
  | { type: 'mayRenew'; reply: SignInReply }
  | { type: 'renewalLeft' }
  | { type: 'renewed'; entry: PasswordEntry }
  | { type: 'headReported'; content: string; head: StageHead }

/** `prefill`: the username of an account that was signed out from outside. */
export const startOfFlow = (prefill: string | null): SignInFlow => ({
  stage: 'door',
  byPassword: prefill !== null,
  entry: { identifier: prefill ?? '', password: '' },
  error: null,
  visit: 0,
  gate: null,
  renewing: null,
  reported: null,
})

export function signInFlow(flow: SignInFlow, event: SignInEvent): SignInFlow {
  switch (event.type) {
    case 'typed':
      // Where codes can be texted is learnt late on a slow line: the form must not go from under the typing.
      return { ...flow, byPassword: true, entry: { ...flow.entry, ...event.entry }, error: null }
    case 'refused':
      return { ...flow, error: event.error }
    case 'went':
      return {
        ...flow,
        stage: event.to,
        error: null,
        visit: event.to === 'door' ? flow.visit : flow.visit + 1,
      }
    case 'usePassword': {
      const identifier = event.identifier ?? flow.entry.identifier
      return { ...flow, stage: 'door', byPassword: true, error: null, entry: { ...flow.entry, identifier } }
    }
    case 'usePhone':
      return { ...flow, stage: 'door', byPassword: false, error: null }
    case 'gateOpened':
      return { ...flow, gate: event.gate }
    case 'gateClosed':
      return { ...flow, gate: null }
    case 'mayRenew':
      return { ...flow, gate: null, renewing: event.reply }
    case 'renewalLeft':
      return { ...flow, renewing: null, visit: flow.visit + 1 }
    case 'renewed':
      return { ...flow, renewing: null, stage: 'door', byPassword: true, error: null, entry: event.entry }
    case 'headReported':
      return { ...flow, reported: { content: event.content, head: event.head } }
  }
}

export type Form = 'waiting' | 'phone' | 'password' | 'phoneSignup' | 'passwordSignup' | 'code' | 'forgot'

/** What stands in the card; it follows the ways in that the service offers. */
export function formOf(flow: SignInFlow, offers: { ready: boolean; sms: boolean }): Form {
  const { stage, byPassword } = flow
  const byPhone = offers.ready && offers.sms
  if (stage === 'register') return byPhone ? 'phoneSignup' : 'passwordSignup'
  if (stage !== 'door') return stage
  if (byPassword) return 'password'
  if (!offers.ready) return 'waiting'
  return byPhone ? 'phone' : 'password'
}
