/** 1 when this device could hold its calls on a LiveKit server now. The service hears it with every signal. */
export const lkFlag = (): 0 | 1 => 0
