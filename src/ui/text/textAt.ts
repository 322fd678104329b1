import { type Direction, dirStyle, langDir } from '@/i18n/direction'
import { textSidesTurn } from '@/platform/views/textSides'

export type Side = 'left' | 'right'

const opposite = { left: 'right', right: 'left' } as const

const styleOf = (side: Side, direction: Direction) => ({
  ...dirStyle(direction),
  textAlign: textSidesTurn && direction === 'rtl' ? opposite[side] : side,
})

const STYLES = {
  left: { ltr: styleOf('left', 'ltr'), rtl: styleOf('left', 'rtl') },
  right: { ltr: styleOf('right', 'ltr'), rtl: styleOf('right', 'rtl') },
}

/** Keeps a text at one side of its place, whatever its direction. */
export const textAt = (side: Side, direction: Direction) => STYLES[side][direction]

/** Where the app's language is read from. Words in the other one stand in line with the rest there. */
export const readingSide = (): Side => (langDir() === 'rtl' ? 'right' : 'left')
