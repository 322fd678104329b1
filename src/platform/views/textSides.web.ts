export const textSidesTurn = false
