import { allMatches } from '@/core/allMatches'
import { LINK_END } from '@/i18n/linkEnd'

export interface Span {
  kind: 'text' | 'code' | 'b' | 'i' | 'link'
  text: string
  /** Of a link. */
  href?: string
  /** The words of a link were written as code. */
  isCode?: boolean
}

type Block = { kind: 'code'; text: string } | { kind: 'text'; spans: Span[] }

const FENCE = '```'
const LANGUAGE = /^[a-z0-9+#-]{1,20}\r?\n/i

/** In the order in which they are tried; none stands in another. */
const FORMS = [
  '`(?<code>[^`\\n]{1,500})`',
  '\\*\\*(?<strong>[^*\\n]{1,500})\\*\\*',
  '\\[(?<words>[^\\]\\n]{1,300})\\]\\((?<target>https?://[^\\s)]{1,2000})\\)',
  `(?<address>https?://[^\\s<>"')]{1,2000}${LINK_END})`,
  '\\*(?<soft>[^*\\s][^*\\n]{0,498})\\*',
  '(?<![a-zA-Z0-9_])_(?<low>[^_\\s][^_\\n]{0,498})_(?![a-zA-Z0-9_])',
]
const ANY_FORM = new RegExp(FORMS.join('|'), 'g')

function spanOf(found: Record<string, string | undefined>): Span {
  const { code, strong, words, target, address, soft, low } = found
  if (code) return { kind: 'code', text: code }
  if (strong) return { kind: 'b', text: strong }
  if (words) {
    const inner = /^`([^`]+)`$/.exec(words)?.[1]
    return { kind: 'link', text: inner ?? words, href: target, isCode: inner !== undefined }
  }
  if (address) return { kind: 'link', text: address, href: address }
  return { kind: 'i', text: soft ?? low ?? '' }
}

export function inline(text: string): Span[] {
  const spans: Span[] = []
  let end = 0
  for (const match of allMatches(text, ANY_FORM)) {
    if (match.index > end) spans.push({ kind: 'text', text: text.slice(end, match.index) })
    spans.push(spanOf(match.groups ?? {}))
    end = match.index + match[0].length
  }
  if (end < text.length) spans.push({ kind: 'text', text: text.slice(end) })
  return spans
}

/** The small markup of cards: paragraphs and boxes of code. */
export function blocksOf(text: string): Block[] {
  const pieces = text.split(FENCE)
  const last = pieces.length - 1
  return pieces.flatMap((piece, at): Block[] => {
    const isInside = at % 2 === 1
    if (isInside && at < last) {
      return [{ kind: 'code', text: piece.replace(LANGUAGE, '').replace(/^\n|\n$/g, '') }]
    }
    // A fence that is never closed is no fence.
    const words = isInside
      ? FENCE + piece
      : piece.replace(at > 0 ? /^\n/ : '', '').replace(at < last - 1 ? /\n$/ : '', '')
    return words ? [{ kind: 'text', spans: inline(words) }] : []
  })
}
