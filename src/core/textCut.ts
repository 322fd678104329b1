/** At most `length` UTF-16 units, never ending on half an emoji. */
export function clip(text: string, length: number): string {
  return text.slice(0, length).replace(/[\ud800-\udbff]$/, '')
}

/** Runs of blanks and breaks become one blank each. */
export const singleSpaced = (text: string): string => text.replace(/\s+/g, ' ').trim()

/** More than the widest line shows; what is cut need not be measured. */
const LINE_MAX = 300

/** The beginning of a text without its breaks, for a place that is one line high. */
export const forOneLine = (text: string): string => clip(text, LINE_MAX).replace(/\s+/g, ' ')

/** Letters carry a few marks. Over a pile of thousands the system would lay out one line for many seconds. */
export const withoutPiles = (text: string): string => text.replace(/(\p{M}{30})\p{M}+/gu, '$1')

/** By code points, as the service counts what people write. */
export const firstCharacters = (text: string, count: number): string => [...text].slice(0, count).join('')

/** For a path or a query. Half an emoji, which encodeURIComponent refuses, becomes U+FFFD. */
export function encodePart(text: string): string {
  return encodeURIComponent(text.replace(/[\ud800-\udfff]/gu, '\ufffd'))
}
