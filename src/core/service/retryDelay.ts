const LONGEST_MS = 20_000

/** How long to wait before attempt n: between half and all of a time that doubles. */
export function retryDelayMs(n: number, random = Math.random()): number {
  const whole = Math.min(LONGEST_MS, 1000 * 2 ** Math.min(Math.max(n, 1), 6))
  return Math.round(whole / 2 + (whole / 2) * random)
}
