import { detectDirection, type Direction } from '@/i18n/direction'

/** In px. */
export const FIELD = { maxHeight: 132, space: 8, side: 4 } as const

export const fieldText = (fontSize: number) => ({ fontSize, lineHeight: Math.round(fontSize * 1.47) })

interface Run {
  direction: Direction
  /** Some lines run the other way. */
  isMixed: boolean
}

/** An empty field runs as the hint in it does, and so does a text before its first letter. */
export function fieldRun(text: string, hint: string): Run {
  const direction = detectDirection(text, detectDirection(hint, 'ltr'))
  const isMixed = text.split('\n').some((line) => detectDirection(line, direction) !== direction)
  return { direction, isMixed }
}
