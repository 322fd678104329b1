/** Waits and buzzes in turn, in ms, over and over. */
export const RING_PATTERN = [500, 700]

/** While the app is closed nothing else may tell that the caller has given up. */
export const RING_S = 45
