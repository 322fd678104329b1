import { type Direction, writtenDir } from '@/i18n/direction'

type NameSegment = { text: string } | { emoji: string }

const MODIFIER = '(?:[\\u{1f3fb}-\\u{1f3ff}]|\\ufe0e|\\ufe0f|\\u20e3)'

/** Regional indicators and skin tones are left out: alone they are text. */
const PICTOGRAPH =
  '[\\u{1f000}-\\u{1f1e5}\\u{1f200}-\\u{1f3fa}\\u{1f400}-\\u{1faff}\\u2600-\\u27bf\\u2300-\\u23ff' +
  '\\u2b05-\\u2b55\\u2190-\\u21ff\\u00a9\\u00ae\\u203c\\u2049\\u2122\\u2139\\u24c2\\u25aa\\u25ab\\u25b6\\u25c0' +
  '\\u25fb-\\u25fe\\u2934\\u2935\\u3030\\u303d\\u3297\\u3299]'

const PART = `${PICTOGRAPH}${MODIFIER}*`

const CLUSTER = new RegExp(`([\\u{1f1e6}-\\u{1f1ff}]{2}|${PART}(?:\\u200d${PART})*)`, 'u')

/** A name in runs of text and single emoji, at least one. */
export function splitChannelName(name: string | null | undefined): NameSegment[] {
  const segments = (name ?? '')
    .split(CLUSTER)
    .map((piece, index) => (index % 2 ? { emoji: piece } : { text: piece }))
    .filter((segment) => !('text' in segment) || segment.text)
  return segments.length ? segments : [{ text: '' }]
}

export function opensWithEmoji(name: string | null | undefined): boolean {
  return CLUSTER.exec(name ?? '')?.index === 0
}

export function channelNameDir(name: string | null | undefined): Direction {
  return opensWithEmoji(name) ? 'ltr' : writtenDir(name)
}
