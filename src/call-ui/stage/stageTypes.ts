/** Somebody in the call, as the stage places them. */
export interface CallPerson {
  id: number
  isMe: boolean
  /** Has a picture: the own camera, or a video that came. */
  video: boolean
  /** Width over height of the picture; 0 while unknown. */
  aspect: number
}

export interface Rect {
  x: number
  y: number
  w: number
  h: number
}

export interface BoxSize {
  w: number
  h: number
}

/** hidden: parked out of sight where the small picture is. */
export type SlotKind = 'stage' | 'pip' | 'hidden' | 'tile'

export interface CallSlot extends Rect {
  kind: SlotKind
}

export interface CallLayout {
  /** duo: one picture fills the screen, another floats over it. */
  mode: 'duo' | 'grid'
  /** By user id; a new map with every layout. */
  slots: Record<number, CallSlot>
  contentHeight: number
  big: number | null
  small: number | null
  /** Where the small picture can rest; none in the grid. */
  corners: Rect[]
  columns: number
  /** Whose tile is the big one. */
  focus: number | null
}
