import type { CallParticipant } from '@/core/protocol'

/** A call that goes on in a conversation, as the service last told of it. */
export interface OngoingCall {
  participants: CallParticipant[]
  callType: string | null
  /** Epoch ms. */
  updatedAt: number
}

export type OngoingCalls = Record<number, OngoingCall>

export const ONGOING_FRESH_MS = 20_000

export function ongoingFresh(entry: OngoingCall | undefined, now: number): entry is OngoingCall {
  return Boolean(entry?.participants.length) && now - (entry?.updatedAt ?? 0) < ONGOING_FRESH_MS
}

export const ongoingHasSomeone = (entry: OngoingCall | undefined): boolean =>
  entry?.participants.some(({ state }) => state !== 'reconnecting') ?? false

/** Without the user, as the service will tell in a moment; a private call ends with either of the two. */
export function afterLeaving(
  calls: OngoingCalls,
  id: number,
  isGroup: boolean,
  userId?: number,
): OngoingCalls {
  const { [id]: entry, ...others } = calls
  const participants = isGroup ? (entry?.participants.filter((one) => one.userId !== userId) ?? []) : []
  return entry && participants.length ? { ...others, [id]: { ...entry, participants } } : others
}

/** The very same map when all are fresh. */
export function freshOngoing(calls: OngoingCalls, now: number): OngoingCalls {
  const entries = Object.entries(calls)
  const fresh = entries.filter(([, entry]) => ongoingFresh(entry, now))
  return fresh.length === entries.length ? calls : Object.fromEntries(fresh)
}

export function nextOngoingExpiry(calls: OngoingCalls): number | null {
  const times = Object.values(calls).map(({ updatedAt }) => updatedAt + ONGOING_FRESH_MS)
  return times.length ? Math.min(...times) : null
}
