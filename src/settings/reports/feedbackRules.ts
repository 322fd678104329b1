import { type Feedback, LIMITS } from '@/core/protocol'
import { recordOrNull } from '@/core/unknownValues'
import { codeKey, FEEDBACK_ERRORS } from '@/i18n/codeTexts'
import type { TextKey } from '@/i18n/text'

export const REPORT_MIN = LIMITS.feedbackMin
export const REPORT_MAX = LIMITS.feedback
const CLIENT_MAX = 120

/** As the service counts: by characters, not by what they take to store. */
export const reportLength = (text: string): number => [...text.trim()].length

/** Which app a report comes from: "android 3.1.0 (57)". */
export function reportClient(version: unknown, build: unknown): string {
  const name = String(version ?? '').trim()
  const number = String(build ?? '').trim()
  return `android${name && ` ${name}${number && ` (${number})`}`}`.slice(0, CLIENT_MAX)
}

export const reportErrorKey = (error: unknown): TextKey =>
  codeKey(FEEDBACK_ERRORS, recordOrNull(error)?.code, 'report.failed')

export type FeedbackStatus = 'waiting' | 'accepted' | 'confirmed' | 'declined' | 'notConfirmed' | 'reviewed'
export type FeedbackTone = 'good' | 'bad' | 'wait' | 'done'

export function feedbackStatus(item: Pick<Feedback, 'status' | 'decision' | 'kind'> | null): FeedbackStatus {
  if (item?.status !== 'done') return 'waiting'
  const isIdea = item.kind === 'idea'
  if (item.decision === 'accepted') return isIdea ? 'accepted' : 'confirmed'
  if (item.decision === 'declined') return isIdea ? 'declined' : 'notConfirmed'
  return 'reviewed'
}

const TONES: Record<FeedbackStatus, FeedbackTone> = {
  waiting: 'wait',
  accepted: 'good',
  confirmed: 'good',
  declined: 'bad',
  notConfirmed: 'bad',
  reviewed: 'done',
}

export const feedbackTone = (status: FeedbackStatus): FeedbackTone => TONES[status]

/** Newest first, each once; what is shown already stays as it is. */
export function mergeFeedback(held: readonly Feedback[], page: readonly Feedback[]): Feedback[] {
  const byId = new Map<number, Feedback>()
  for (const item of [...held, ...page]) {
    const id = Number(item.id)
    if (Number.isFinite(id) && !byId.has(id)) byId.set(id, item)
  }
  return [...byId.values()].sort((one, other) => Number(other.id) - Number(one.id))
}
