/** "left" and "right" of a text are where its lines begin and end: in a Persian one they change places. */
export const textSidesTurn = true
