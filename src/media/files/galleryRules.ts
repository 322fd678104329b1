import { clockText } from '@/i18n/format'

/** Most items of one send. */
export const MAX_PICK = 10
/** Pictures are made this small before they go up, in px. */
export const SEND_MAX_SIDE = 1920
/** Per cent. */
export const SEND_QUALITY = 88
export const GALLERY_PAGE = 120

/** The order is that of choosing. `full`: the item was refused. */
export function toggleSelected(
  chosen: readonly string[],
  id: string,
  max = MAX_PICK,
): { selected: string[]; full: boolean } {
  if (chosen.includes(id)) return { selected: chosen.filter((other) => other !== id), full: false }
  if (chosen.length >= max) return { selected: [...chosen], full: true }
  return { selected: [...chosen, id], full: false }
}

/** The length of a video in ms; in Latin digits. */
export function formatDuration(ms: number): string {
  return clockText(Math.max(0, Math.round(Number(ms) / 1000)) || 0)
}

export function tileSize(width: number, columns = 3, gap = 2): number {
  return Math.max(1, Math.floor((width - gap * (columns - 1)) / columns))
}
