import type { User } from '@/core/protocol'

type Gate = 'password' | 'approval' | 'contact'

type GateFlag = 'mustChangePassword' | 'awaitingApproval' | 'needsContact'

const FLAG_OF_CODE = {
  password_change_required: 'mustChangePassword',
  approval_pending: 'awaitingApproval',
  contact_required: 'needsContact',
} as const satisfies Record<string, GateFlag>

export type GateCode = keyof typeof FLAG_OF_CODE

export function isGateCode(code: unknown): code is GateCode {
  return typeof code === 'string' && Object.hasOwn(FLAG_OF_CODE, code)
}

/** What keeps the user out of the app; of several gates the first. */
export function gateOf(user: Pick<User, GateFlag> | null): Gate | null {
  if (user?.mustChangePassword) return 'password'
  if (user?.awaitingApproval) return 'approval'
  return user?.needsContact ? 'contact' : null
}

/** The very same record when the gate is known already. */
export function withGate(user: User, code: GateCode): User {
  const flag = FLAG_OF_CODE[code]
  return user[flag] ? user : { ...user, [flag]: true }
}
