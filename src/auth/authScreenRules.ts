import type { Box } from '@/auth/mascot/mascotRules'

interface Star {
  /** In percent of the screen. */
  x: number
  y: number
  /** In dp. */
  r: number
  opacity: number
}

const STARS = 46
const SEED = 7

/** The same sky each time. */
export function starField(): Star[] {
  let state = SEED
  const next = () => {
    state = (state * 16807) % 2147483647
    return state / 2147483647
  }
  return Array.from({ length: STARS }, () => ({
    x: 100 * next(),
    y: 100 * next(),
    r: 0.6 + 1.1 * next(),
    opacity: 0.15 + 0.5 * next(),
  }))
}

/** How a block of the header makes room for the keyboard. */
export interface Shrink {
  /** The share of its height that is left. */
  to: number
  /** Drawn smaller instead of being covered by what follows. */
  scale?: boolean
  fade?: boolean
  minHeight?: number
}

/** `height` is 0 until the block was measured. */
export function shrunk({ to, scale, fade, minHeight = 0 }: Shrink, height: number, progress: number) {
  'worklet'
  const target = Math.max(Math.min(minHeight, height), height * to)
  return {
    marginBottom: (target - height) * progress,
    opacity: fade ? 1 - progress : 1,
    transform: [{ scale: scale ? 1 - (1 - to) * progress : 1 }],
  }
}

const LEAST_EDGE = 32
const SWITCH_ROOM = 54
const PLAIN_ROOM = 12

/** Room above the content, at rest and with the keyboard open. */
export function topRoom(safeTop: number, langSwitch: boolean): { rest: number; typing: number } {
  const rest = Math.max(LEAST_EDGE, safeTop + (langSwitch ? SWITCH_ROOM : PLAIN_ROOM))
  return { rest, typing: Math.min(rest, safeTop + PLAIN_ROOM) }
}

export const bottomRoom = (safeBottom: number): number => Math.max(LEAST_EDGE, safeBottom + 16)

/**
 * How far to scroll for the card to clear the keyboard. The focused field is never lifted above the top of the
 * screen, and is brought back when it stands there already.
 */
export function scrollToClear(
  boxes: { screen: Box; card: Box; field: Box | undefined },
  safeTop: number,
  covered: number,
): number {
  const { screen, card, field } = boxes
  const hidden = Math.max(0, card.y + card.height - (screen.y + screen.height - covered - 12))
  return field ? Math.min(hidden, field.y - (screen.y + safeTop + 8)) : hidden
}
