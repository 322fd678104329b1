/**
 * For a card whose pages differ in height: `content` goes to the view around the page, `room` to the one around
 * that. A phone tells sizes a frame too late for it, so the card changes at once there.
 */
export const useHeightGlide = (_page: string) => ({ content: {}, room: {} })
