import type { HttpReply } from '@/core/service/http'
import { recordOrNull } from '@/core/unknownValues'
import { type GateCode, isGateCode } from './accountGate'

// All that the service says to sign the user out, or to hold the account at a gate. It is matched character for
// character. What follows from it stands in `sessionWatch`.

export const BANNED_TEXT = 'حساب شما مسدود شده است'
const REFUSED_HANDSHAKES = ['توکن نامعتبر', 'دسترسی ندارید', 'احراز هویت الزامی است']

export type Refusal = { kind: 'auth' } | { kind: 'gate'; code: GateCode } | { kind: 'other' }

/** A page in place of an answer comes from a proxy on the way, which knows nothing of the session. */
export function replyRefusal({ status, body, garbled }: HttpReply): Refusal {
  const { error, code } = recordOrNull(body) ?? {}
  if (status === 401 && !garbled) return { kind: 'auth' }
  if (status !== 403) return { kind: 'other' }
  if (error === BANNED_TEXT) return { kind: 'auth' }
  return isGateCode(code) ? { kind: 'gate', code } : { kind: 'other' }
}

export function handshakeRefusal(message: unknown): Refusal {
  if (isGateCode(message)) return { kind: 'gate', code: message }
  return { kind: REFUSED_HANDSHAKES.includes(String(message)) ? 'auth' : 'other' }
}
