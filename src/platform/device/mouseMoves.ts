/** True while the user moves a mouse; a phone has none. */
export const useMouseMoves = (): boolean => false
