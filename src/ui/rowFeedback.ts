import { colors, washes } from './theme'

/** The press ripple of list rows. */
export const ROW_RIPPLE = { color: washes.ripple }
export const DANGER_RIPPLE = { color: colors.dangerSoft }

/** A pressed row's background: none here, where the ripple shows the press. */
export const pressedBg = (_pressed: boolean, _color: string): string | undefined => undefined
