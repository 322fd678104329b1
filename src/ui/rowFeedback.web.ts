import { colors, washes } from './theme'

export const ROW_RIPPLE = { color: washes.ripple }
export const DANGER_RIPPLE = { color: colors.dangerSoft }

/** A pressed row's background: a browser has no ripple to show the press. */
export const pressedBg = (pressed: boolean, color: string): string | undefined =>
  pressed ? color : undefined
