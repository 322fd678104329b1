/** Milliseconds that never go back, whatever happens to the wall clock. */
export const monotonicNow = (): number => performance.now()
