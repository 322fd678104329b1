import { forgotFallback, otherChannelsOf } from '@/auth/signInRules'
import type { CodeChannel, LoginChallenge } from '@/core/protocol'
import { api } from '@/core/service/api'

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/

/**
 * Asks for a one-time code. Left to itself the service may send it to the app on another device, and such a
 * code allows no new password: for a forgotten one, the way that does is tried first.
 */
export async function requestCode(
  identifier: string,
  { forgot, via }: { forgot: boolean; via?: CodeChannel },
): Promise<LoginChallenge> {
  if (!forgot || via) return api.codeStart(identifier, via)
  try {
    return await api.codeStart(identifier, EMAIL.test(identifier) ? 'email' : 'sms')
  } catch (failure) {
    const other = forgotFallback(otherChannelsOf(failure))
    if (!other) throw failure
    return api.codeStart(identifier, other)
  }
}
