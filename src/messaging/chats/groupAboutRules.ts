import { LIMITS } from '@/core/protocol'
import type { Conversation } from '@/messaging/messages/records'

type MaybeText = string | null | undefined

export const GROUP_ABOUT_MAX = LIMITS.groupDescription

/** In characters, an emoji counting one. */
export const aboutLength = (text: MaybeText): number => [...(text ?? '').trim()].length

export const aboutTooLong = (text: MaybeText): boolean => aboutLength(text) > GROUP_ABOUT_MAX

export const aboutToSend = (text: MaybeText): string | null =>
  (text ?? '').replace(/\r\n?/g, '\n').trim() || null

export const aboutChanged = (edited: MaybeText, current: MaybeText): boolean =>
  aboutToSend(edited) !== aboutToSend(current)

/** An event without a description says nothing about it; one with null or '' clears it. */
export function withGroupAbout<Row extends Pick<Conversation, 'description'>>(
  row: Row,
  about: MaybeText,
): Row {
  if (about === undefined || (about || null) === row.description) return row
  return { ...row, description: about || null }
}
