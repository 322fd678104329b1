/** A `Date` header leaves out the fraction. */
const SECOND = 1000

/** How far the service's clock is ahead of this device's, in ms. */
let ahead = 0

/**
 * Epoch ms as the service would tell them. A device's clock may be hours off, so whatever is compared with a time
 * of the service is compared with this.
 */
export const serviceNow = (): number => Date.now() + ahead

/**
 * Takes a time that the service's clock showed between two moments of this device's. What is known changes only
 * where that can't be, and no more than it must: a late answer leaves much possible and moves nothing.
 */
export function hearServiceTime(time: number, from: number, to = Date.now()): void {
  if (Number.isFinite(time)) ahead = Math.min(Math.max(ahead, time - to), time + SECOND - from)
}
