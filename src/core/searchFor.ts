import { asciiDigits } from '@/i18n/digits'

/** One form for the many ways to type the same Persian words. */
export function foldSearch(value: unknown): string {
  return asciiDigits(String(value || ''))
    .replace(/[\u064a\u0649]/g, '\u06cc')
    .replaceAll('\u0643', '\u06a9')
    .replace(/[\u200c-\u200f\u202a-\u202e\u2066-\u2069]/g, '')
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .trim()
}

/** Tells whether one of somebody's names holds what was typed; everybody's does when nothing was. */
export function searchFor(typed: string): (...names: (string | null | undefined)[]) => boolean {
  const words = foldSearch(typed)
  const holds = (name: string) => foldSearch(name).includes(words)
  // Where a name has a joiner, some people type a blank and others nothing.
  return (...names) =>
    !words || names.some((name) => name && (holds(name) || holds(name.replaceAll('\u200c', ' '))))
}
