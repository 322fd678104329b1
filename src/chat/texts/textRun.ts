import type { MessageMeta } from '@/core/protocol'
import { detectDirection, type Direction, dirStyle, writtenDir } from '@/i18n/direction'
import { mentionSegments } from '@/messaging/messages/mentionRules'

/** The direction of the lines of a text. */
export interface TextRun {
  /** Of its first letter. */
  direction: Direction
  last: Direction
  /** Some lines have the other direction. */
  isMixed: boolean
  /** A last line without letters would run left to right if this mark did not end it. */
  mark: '\u200f' | null
}

export function textRun(text: string, fallback: Direction): TextRun {
  const direction = detectDirection(text, fallback)
  const lines = text.split('\n')
  const lastLine = lines.at(-1)
  const last = detectDirection(lastLine, direction)
  return {
    direction,
    last,
    isMixed: lines.length > 1 && lines.some((line) => detectDirection(line, direction) !== direction),
    mark: last === 'rtl' && writtenDir(lastLine) === 'ltr' ? '\u200f' : null,
  }
}

/** Mentions have no say: a name may stand in another script than the sentence that it begins. */
export function messageRun(text: string, meta: MessageMeta | null | undefined): TextRun {
  if (!meta?.mentions) return textRun(text, 'ltr')
  const words = mentionSegments(text, meta).map((segment) => (segment.mention ? '' : segment.text))
  return textRun(words.join(''), writtenDir(text))
}

/** A phone lets each line run its own way by itself; a browser has to be told. */
const EACH_LINE = { unicodeBidi: 'plaintext' } as object

export const runStyle = ({ direction, isMixed }: TextRun) => [dirStyle(direction), isMixed && EACH_LINE]
