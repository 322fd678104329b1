import { type Feedback, LIMITS } from '@/core/protocol'
import { isRecord, readId, recordOrNull, textOf, textOrNull } from '@/core/unknownValues'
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

export const feedbackErrorKey = (error: unknown): TextKey =>
  codeKey(FEEDBACK_ERRORS, recordOrNull(error)?.code, 'report.failed')

function readFeedback(value: unknown): Feedback | [] {
  if (!isRecord(value) || !readId(value.id)) return []
  const { kind, status, decision } = value
  return {
    id: readId(value.id),
    kind: kind === 'idea' ? 'idea' : 'bug',
    text: textOf(value.text),
    createdAt: textOf(value.createdAt),
    status: status === 'done' ? 'done' : 'new',
    decision: decision === 'accepted' || decision === 'declined' ? decision : null,
    reply: textOrNull(value.reply),
  }
}

/** What can be read of a page of the user's own reports. */
export const readFeedbackItems = (items: unknown): Feedback[] =>
  Array.isArray(items) ? items.flatMap(readFeedback) : []

type FeedbackStatus = 'waiting' | 'accepted' | 'confirmed' | 'declined' | 'notConfirmed' | 'reviewed'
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
  for (const item of [...held, ...page]) if (!byId.has(item.id)) byId.set(item.id, item)
  return [...byId.values()].sort((one, other) => other.id - one.id)
}
