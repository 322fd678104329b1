import { clamp } from '@/ui/motion/motionRules'

const JOINER = 0x200d

/** As a text input reports it: in UTF-16 units, in either order. */
export interface TextSelection {
  start: number
  end: number
}

export interface TextEdit {
  text: string
  cursor: number
}

/** Without a selection the caret stands at the end. */
function rangeIn(text: string, selection?: TextSelection | null): TextSelection {
  const { start, end } = selection ?? { start: text.length, end: text.length }
  return {
    start: clamp(Math.min(start, end), 0, text.length),
    end: clamp(Math.max(start, end), 0, text.length),
  }
}

export function insertAt(
  text: string,
  selection: TextSelection | null | undefined,
  insert: string,
): TextEdit {
  const { start, end } = rangeIn(text, selection)
  return { text: text.slice(0, start) + insert + text.slice(end), cursor: start + insert.length }
}

const isWithin = (code: number, first: number, last: number) => code >= first && code <= last

const isRegional = (code: number) => isWithin(code, 0x1f1e6, 0x1f1ff)

/** Tones, variation selectors, the keycap, tags and the joiner: they belong to what stands before them. */
const isExtender = (code: number) =>
  isWithin(code, 0x1f3fb, 0x1f3ff) ||
  isWithin(code, 0xfe0e, 0xfe0f) ||
  isWithin(code, 0xe0020, 0xe007f) ||
  code === 0x20e3 ||
  code === JOINER

const SINGLE_PICTOGRAPHS = new Set([
  0xa9, 0xae, 0x203c, 0x2049, 0x2122, 0x2139, 0x24c2, 0x3030, 0x303d, 0x3297, 0x3299,
])

const isPictograph = (code: number) =>
  isWithin(code, 0x1f000, 0x1faff) || isWithin(code, 0x2190, 0x2bff) || SINGLE_PICTOGRAPHS.has(code)

const isLowSurrogate = (unit: number) => isWithin(unit, 0xdc00, 0xdfff)
const isHighSurrogate = (unit: number) => isWithin(unit, 0xd800, 0xdbff)

/** Where the code point that ends at `end` begins. */
function codePointStart(text: string, end: number): number {
  const isPair =
    end > 1 && isLowSurrogate(text.charCodeAt(end - 1)) && isHighSurrogate(text.charCodeAt(end - 2))
  return end - (isPair ? 2 : 1)
}

function regionalsBefore(text: string, end: number): number {
  let count = 0
  for (let at = end; at > 0; count += 1) {
    at = codePointStart(text, at)
    if (!isRegional(text.codePointAt(at) ?? 0)) break
  }
  return count
}

/** Steps back over one character with all that extends it. */
function elementBefore(text: string, end: number): { start: number; base: number } {
  let start = codePointStart(text, end)
  let base = text.codePointAt(start) ?? 0
  while (start > 0 && isExtender(base)) {
    start = codePointStart(text, start)
    base = text.codePointAt(start) ?? 0
  }
  // Flags are pairs counted from the start of their run, so an odd one at the end stands alone.
  if (isRegional(base) && regionalsBefore(text, start) % 2 === 1) start -= 2
  return { start, base }
}

/** Where the last character that a user sees as one begins, in the text up to `index`. */
export function clusterStart(text: string, index: number): number {
  if (index <= 0) return 0
  let { start, base } = elementBefore(text, index)
  while (start > 1 && text.charCodeAt(start - 1) === JOINER && isPictograph(base)) {
    const joined = elementBefore(text, start - 1)
    if (!isPictograph(joined.base)) break
    ;({ start, base } = joined)
  }
  return start
}

export function deleteBefore(text: string, selection?: TextSelection | null): TextEdit {
  const { start, end } = rangeIn(text, selection)
  if (end > start) return { text: text.slice(0, start) + text.slice(end), cursor: start }
  if (start === 0) return { text, cursor: 0 }
  const splitsPair = isHighSurrogate(text.charCodeAt(start - 1)) && isLowSurrogate(text.charCodeAt(start))
  const caret = splitsPair ? start + 1 : start
  const cursor = clusterStart(text, caret)
  return { text: text.slice(0, cursor) + text.slice(caret), cursor }
}
