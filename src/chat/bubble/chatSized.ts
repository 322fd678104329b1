import { usePrefs } from '@/core/prefs'

const BASE = { text: 13.5, line: 21.6, deleted: 13, small: 10, quote: 11, fileName: 13, edited: 9 }

export interface TextSizes {
  text: { fontSize: number; lineHeight: number }
  deleted: { fontSize: number }
  small: { fontSize: number }
  quote: { fontSize: number }
  fileName: { fontSize: number }
  edited: { fontSize: number }
}

const made = new Map<number, TextSizes>()

/** The text sizes of messages at a scale in percent; the same record for the same scale. */
export function chatSized(scale: number): TextSizes {
  const held = made.get(scale)
  if (held) return held
  const sized = (size: number) => Math.round(size * scale) / 100
  const sizes: TextSizes = {
    text: { fontSize: sized(BASE.text), lineHeight: sized(BASE.line) },
    deleted: { fontSize: sized(BASE.deleted) },
    small: { fontSize: sized(BASE.small) },
    quote: { fontSize: sized(BASE.quote) },
    fileName: { fontSize: sized(BASE.fileName) },
    edited: { fontSize: sized(BASE.edited) },
  }
  made.set(scale, sizes)
  return sizes
}

/** In the size that the user chose. */
export const useTextSizes = (): TextSizes => chatSized(usePrefs((prefs) => prefs.chatScale))
