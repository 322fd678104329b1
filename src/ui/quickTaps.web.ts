/** A browser tells of a touch only when the page has changed by the one before. */
export const oneTapADrawing = {}
export const everyTap = {}
