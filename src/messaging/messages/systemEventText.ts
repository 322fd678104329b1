import type { CallRecord } from '@/core/protocol'
import { parseJson } from '@/core/unknownValues'
import { isolate, isolateOnce } from '@/i18n/direction'
import { formatSeconds } from '@/i18n/format'
import { isFa } from '@/i18n/langState'
import { sentencePattern } from '@/i18n/sentences'
import { faText, t, tDynamic, type TextKey } from '@/i18n/text'

export function typingLabel(names: readonly string[]): string {
  const [a, b] = names.map(isolate)
  if (a === undefined) return ''
  if (b === undefined) return t('chat.typingOne', { name: a })
  return names.length === 2 ? t('chat.typingTwo', { a, b }) : t('chat.typingMany', { n: names.length })
}

/** The same line for the same member each time; "{name}" still stands in it. */
export function welcomeTemplate(messageId: number): string {
  return tDynamic(`srv.welcome${1 + ((Math.abs(Number(messageId)) || 0) % 6)}`)
}

/** The record of a call that a system message may hold in place of words. */
export function readCallRecord(content: unknown): CallRecord | null {
  if (typeof content !== 'string' || !content.trim().startsWith('{')) return null
  const record = parseJson(content) as CallRecord | null
  return record && ['call_started', 'call_ended', 'call_missed'].includes(record.event) ? record : null
}

export interface SystemEventText {
  text: string
  kind: CallRecord['event'] | 'text'
}

export function systemEventText(
  content: string | null | undefined,
  senderName?: string | null,
): SystemEventText {
  const trimmed = typeof content === 'string' ? content.trim() : ''
  if (!trimmed.startsWith('{')) return { text: groupLineText(trimmed.replace(TURNS, '')), kind: 'text' }
  const call = readCallRecord(trimmed)
  if (!call) return { text: t('chat.callEvent'), kind: 'text' }

  const isVideo = call.callType === 'video'
  const by = senderName ? ` · ${isolate(senderName)}` : ''
  switch (call.event) {
    case 'call_started':
      return { text: t(isVideo ? 'chat.videoCallStarted' : 'chat.callStarted') + by, kind: call.event }
    case 'call_missed':
      return { text: t(isVideo ? 'chat.missedVideoCall' : 'chat.missedCall') + by, kind: call.event }
    case 'call_ended': {
      const duration = formatSeconds(Number(call.duration))
      return { text: t('chat.callEndedAfter', { duration }), kind: call.event }
    }
  }
}

/** What turns a text around. The service isolates names by another mark, and leaves in what stands in them. */
const TURNS = /[\u202a-\u202e\u2066\u2067]/g

/** Names that only their isolates tell from the words around them. */
const ISOLATED = '\u2068.*?\u2069'

/** In the order in which they are tried: the later forms would match what the earlier ones say. */
const GROUP_LINES: readonly [TextKey, Record<string, string>?][] = [
  ['chat.sys.created', { group: '.*' }],
  ['chat.sys.renamed', { name: ISOLATED }],
  ['chat.sys.addedBy', { actor: ISOLATED, name: '\u2068.*\u2069' }],
  ['chat.sys.joinedLink'],
  ['chat.sys.picture'],
  ['chat.sys.pictureRemoved'],
  ['chat.sys.added'],
  ['chat.sys.removed'],
  ['chat.sys.banned'],
  ['chat.sys.left'],
]

let patterns: { key: TextKey; pattern: RegExp }[] | undefined

/** The service writes its notices into groups in Persian; in English they are told again. */
function groupLineText(notice: string): string {
  if (isFa()) return notice
  patterns ??= GROUP_LINES.map(([key, holes]) => ({ key, pattern: sentencePattern(faText(key), holes) }))
  for (const { key, pattern } of patterns) {
    const parts = pattern.exec(notice)?.groups
    if (!parts) continue
    const vars = Object.entries(parts).map(([name, part]) => [name, isolateOnce(part)])
    return t(key, Object.fromEntries(vars))
  }
  return notice
}
