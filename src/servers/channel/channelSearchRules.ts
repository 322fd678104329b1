import type { SearchHit } from '@/core/protocol'
import { singleSpaced } from '@/core/textCut'
import { isRecord, readId, textOf } from '@/core/unknownValues'
import type { TextKey } from '@/i18n/text'

/** In characters; an emoji counts as one. */
export const SEARCH_MAX = 100
/** How much of a message stands before what was found in it. */
const LEAD = 40

export const searchQueryOf = (text: string | null | undefined): string =>
  [...(text ?? '').trim()].slice(0, SEARCH_MAX).join('').trim()

/** The found messages that can be shown and jumped to. */
export function hitsOf(reply: unknown): SearchHit[] {
  if (!Array.isArray(reply)) return []
  return reply.flatMap((hit: unknown) => {
    if (!isRecord(hit) || !readId(hit.id) || typeof hit.content !== 'string') return []
    const { id, content, createdAt, senderId, senderName } = hit
    return {
      id: readId(id),
      content,
      createdAt: textOf(createdAt),
      senderId: typeof senderId === 'number' ? senderId : 0,
      senderName: textOf(senderName),
    }
  })
}

export const searchErrorKey = (status?: number): TextKey =>
  status === 429 ? 'channel.searchRate' : 'channel.searchFailed'

export interface SnippetParts {
  before: string
  match: string
  after: string
}

/** Of no other letter may the length change with its case. */
const lowerLatin = (text: string) => text.replace(/[A-Z]/g, (letter) => letter.toLowerCase())

/** The message on one line, cut at what was found in it. */
export function matchSnippet(
  content: string | null | undefined,
  q: string | null | undefined,
  lead = LEAD,
): SnippetParts {
  const text = singleSpaced(content ?? '')
  const query = searchQueryOf(q)
  const at = query ? lowerLatin(text).indexOf(lowerLatin(query)) : -1
  if (at < 0) return { before: text, match: '', after: '' }
  let start = Math.max(0, at - lead)
  if (start > 0 && /[\udc00-\udfff]/.test(text.charAt(start))) start -= 1
  const end = at + query.length
  return {
    before: (start > 0 ? '…' : '') + text.slice(start, at).trimStart(),
    match: text.slice(at, end),
    after: text.slice(end),
  }
}
