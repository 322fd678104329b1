import { monotonicNow } from '@/platform/device/monotonic'

/** Android mutes what an app tells within a second of its last sound, and a ring then for good. */
export const ALERTS_APART_MS = 1000

let last = -Infinity

/** Called just before a notice makes itself heard. */
export function noteAlert(): void {
  last = monotonicNow()
}

/** Until the next one is heard, too. */
export async function untilAudible(): Promise<void> {
  const wait = last + ALERTS_APART_MS - monotonicNow()
  if (wait > 0) await new Promise((resolve) => setTimeout(resolve, wait))
}
