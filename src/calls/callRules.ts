import type { CallInvite, CallParticipant } from '@/core/protocol'

export type CallPhase = 'idle' | 'outgoing' | 'active'

interface RejectedPlan {
  /** local: the service has ended the call already. */
  leave: 'local' | 'hangup' | 'stay'
  notice: 'blocked' | 'rate' | 'busy' | 'declined'
}

export function rejectedPlan(reason: string | undefined, phase: CallPhase): RejectedPlan {
  if (reason === 'blocked' || reason === 'rate') return { leave: 'local', notice: reason }
  return {
    leave: phase === 'outgoing' ? 'hangup' : 'stay',
    notice: reason === 'busy' ? 'busy' : 'declined',
  }
}

/** How a call that still rings out has ended; null while somebody may answer. */
export function outgoingRingOutcome(
  invites: readonly CallInvite[] | undefined,
): 'no_answer' | 'declined' | 'ended' | null {
  if (!invites?.length) return null
  const some = (...states: CallInvite['state'][]) => invites.some(({ state }) => states.includes(state))
  if (some('ringing', 'answered')) return null
  if (some('expired')) return 'no_answer'
  return some('declined') ? 'declined' : 'ended'
}

export function incomingDecision(ring: {
  inThisCall: boolean
  ringingFor: number | null
  conversationId: number
  isGroup: boolean
  /** The user has touched its notice: it takes the place of another that rings. */
  isChosen: boolean
}): 'ring' | 'busy' | 'ignore' {
  if (ring.inThisCall || ring.ringingFor === ring.conversationId) return 'ignore'
  if (ring.ringingFor === null || ring.isChosen) return 'ring'
  return ring.isGroup ? 'ignore' : 'busy'
}

export function withRingingPeer<Person extends Pick<CallParticipant, 'userId'>>(
  participants: Person[],
  placeholder?: Person | null,
): Person[] {
  const isListed = participants.some(({ userId }) => userId === placeholder?.userId)
  return placeholder && !isListed ? [...participants, placeholder] : participants
}

export type ChipState = CallParticipant['state'] | 'ringing' | 'ping'

/** What a participant's chip tells; the compact one has room for the ping alone. */
export function chipState(
  { ringing, state, ping }: Pick<CallParticipant, 'ringing' | 'state' | 'ping'>,
  compact = false,
): ChipState | null {
  const hasPing = state === 'connected' && ping !== null && ping !== undefined
  const full = ringing ? 'ringing' : hasPing ? 'ping' : state
  return compact && full !== 'ping' ? null : full
}

const RTT_WINDOW = 3

/** The last samples in whole ms, this one included when it is one. */
export function pushRtt(samples: readonly number[], value: number): number[] {
  if (!Number.isFinite(value) || value < 0) return [...samples]
  return [...samples, Math.round(value)].slice(-RTT_WINDOW)
}

export function rttOf(samples: readonly number[]): number | null {
  const sorted = [...samples].sort((a, b) => a - b)
  return sorted[Math.floor((sorted.length - 1) / 2)] ?? null
}
