import type { Service } from '../base/service'
import type { Account } from '../base/world'

/** The code of the gate that holds an account back; of several the first. */
export function gateOf(service: Service, account: Account): string | null {
  const { user } = account
  // The time to go on without a number may have run out since the last look.
  if (user.contactDeadline !== null && Date.parse(user.contactDeadline) <= service.clock.now()) {
    user.contactDeadline = null
    user.needsContact = user.phone === null
  }
  if (user.mustChangePassword) return 'password_change_required'
  if (user.awaitingApproval) return 'approval_pending'
  return user.needsContact ? 'contact_required' : null
}
