import { isFa } from './langState'

export type Direction = 'rtl' | 'ltr'

const FIRST_STRONG_ISOLATE = '\u2068'
const LEFT_TO_RIGHT_ISOLATE = '\u2066'
const POP_ISOLATE = '\u2069'
const RIGHT_TO_LEFT_MARK = '\u200f'
const RIGHT_TO_LEFT_EMBEDDING = '\u202b'
const POP_EMBEDDING = '\u202c'

const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/
const LEFT_TO_RIGHT = /[A-Za-z\u00c0-\u024f\u0370-\u04ff]/
const STRONG = new RegExp(`(${RIGHT_TO_LEFT.source})|${LEFT_TO_RIGHT.source}`)

/**
 * An isolated part of a sentence says nothing about the direction of the sentence. One that nothing closes reaches
 * to the end: were each of a hundred thousand searched for its close, the app would stand still.
 */
const ISOLATED = /[\u2066-\u2068][^\u2069]*(?:\u2069|$)/g

export const langDir = (): Direction => (isFa() ? 'rtl' : 'ltr')

/** The direction of the first character that has one. */
export function detectDirection(text: string | null | undefined, fallback: Direction = langDir()): Direction {
  const written = text ?? ''
  const strong = STRONG.exec(written.replace(ISOLATED, '')) ?? STRONG.exec(written)
  if (!strong) return fallback
  return strong[1] ? 'rtl' : 'ltr'
}

/** Of what people write: numbers by themselves run left to right in either language. */
export const writtenDir = (text: string | null | undefined): Direction => detectDirection(text, 'ltr')

/** Of a text that is being written. Its hint has a say only while nothing stands there. */
export const fieldDir = (text: string | null | undefined, hint: Direction = langDir()): Direction =>
  text ? writtenDir(text) : hint

/** Whether the text changes its direction on the way. */
export const hasBothDirections = (text: string): boolean =>
  RIGHT_TO_LEFT.test(text) && LEFT_TO_RIGHT.test(text)

const DIR_STYLES = {
  rtl: { direction: 'rtl', writingDirection: 'rtl' },
  ltr: { direction: 'ltr', writingDirection: 'ltr' },
} as const

export const dirStyle = (direction: Direction) => DIR_STYLES[direction]

/** Embeddings, overrides and isolates, with what closes them. */
const DIRECTION_MARKS = /[\u202a-\u202e\u2066-\u2069]/g

/** Keeps an inserted name from reordering the sentence around it, whatever marks it brings. */
export const isolate = (text: string | null | undefined): string =>
  FIRST_STRONG_ISOLATE + (text ?? '').replace(DIRECTION_MARKS, '') + POP_ISOLATE
/** For a name, or a list of names that are isolated already. */
export const isolateOnce = (text: string): string =>
  text.startsWith(FIRST_STRONG_ISOLATE) && text.endsWith(POP_ISOLATE) ? text : isolate(text)

/** For codes, addresses and measures, which read left to right in any sentence. */
export const isolateLtr = (text: string): string => LEFT_TO_RIGHT_ISOLATE + text + POP_ISOLATE

/**
 * Phone and card numbers that are written in groups. Behind Latin letters of the same line, as in "IR82 0540 1026"
 * or a link, they stay in order by themselves, and would be torn from them.
 */
const GROUPED =
  /(?<![0-9۰-۹]|[A-Za-z][^\n\u0590-\u06ef\u06fa-\u08ff\u2066-\u2069]{0,40}?)(?:(?:\+[0-9۰-۹]|[0۰])(?:[ -]?[0-9۰-۹]){9,}|[0-9۰-۹]{4}(?:[ -][0-9۰-۹]{4}){3})/g

/** A user's name, in a sentence. */
const AT_NAME = /(?<!\S)@\w+(?:\.\w+)*/g

/** Among Persian words the groups of a number would stand from right to left, and "@sara" would read "sara@". */
export function withCodesInOrder(text: string): string {
  const ordered = text.replace(GROUPED, isolateLtr)
  return hasBothDirections(text) ? ordered.replace(AT_NAME, isolateLtr) : ordered
}

export function channelTag(name: string | null | undefined, max = Infinity): string {
  const characters = [...(name ?? '')]
  const kept = characters.length > max ? `${characters.slice(0, max).join('')}…` : (name ?? '')
  return isolate(`#${kept}`)
}

export const inviteShareVars = (name: string | null | undefined, code: string) => ({
  name: isolate(name),
  code: isolateLtr(code),
})

/** Text that leaves the app takes its direction with it. */
export const outgoingText = (text: string, rtl: boolean): string =>
  rtl ? RIGHT_TO_LEFT_MARK + RIGHT_TO_LEFT_EMBEDDING + text + POP_EMBEDDING : text
