export const wholeInset = (inset: number | undefined): number => Math.round(Number(inset) || 0)

/** What is left of a safe-area inset beyond a padding that is there anyway. */
export const insetBeyond = (inset: number | undefined, base: number): number =>
  Math.max(0, wholeInset(inset) - base)
