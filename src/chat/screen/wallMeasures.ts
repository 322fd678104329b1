/** Side of a square of the wall's grid, in px. */
export const WALL_TILE = 28
/** Below this share of the height the glow has ended. */
export const WALL_PLAIN_FROM = 0.7
