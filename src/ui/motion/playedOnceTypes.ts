export interface Frame {
  /** From 0, the beginning, to 1. */
  at: number
  opacity?: number
  scale?: number
  /** On the way to the next frame. */
  easing?: 'linear' | 'ease-out' | 'ease-in-out'
}

/** In ms. A new record is played anew. */
export interface PlayedOnce {
  frames: readonly Frame[]
  delay: number
  duration: number
}
