import { parseJson } from '@/core/unknownValues'
import { clamp } from '@/ui/motion/motionRules'

export const RECENT_MAX = 32
/** Side of a cell in the emoji grid, in px. */
export const CELL_DP = 44
/** Height of the panel while that of the keyboard is unknown, in px. */
export const PANEL_DEFAULT_DP = 290
/** In a wide window what the panel offers stays together, in px. */
export const PANEL_MOST_WIDTH = 560
const GRID_INSETS = 16
const MAX_EMOJI_LENGTH = 16

export function withRecent(list: readonly string[], emoji: string): string[] {
  return [emoji, ...list.filter((held) => held !== emoji)].slice(0, RECENT_MAX)
}

export function parseRecent(raw: string | null | undefined): string[] {
  const stored = parseJson(raw)
  if (!Array.isArray(stored)) return []
  return stored
    .filter((entry) => typeof entry === 'string' && entry.length > 0 && entry.length <= MAX_EMOJI_LENGTH)
    .slice(0, RECENT_MAX)
}

export function panelColumns(width: number): number {
  return clamp(Math.floor((width - GRID_INSETS) / CELL_DP), 6, 12)
}

/** The panel takes the place of the keyboard. */
export function panelHeight(keyboardHeight: number | null | undefined): number {
  return keyboardHeight && keyboardHeight > 0 ? Math.round(clamp(keyboardHeight, 220, 420)) : PANEL_DEFAULT_DP
}

export function rowsOf<Item>(list: readonly Item[], n: number): Item[][] {
  return Array.from({ length: Math.ceil(list.length / n) }, (_, row) => list.slice(row * n, (row + 1) * n))
}
