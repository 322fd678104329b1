import { pause } from '@/core/pause'
import { hearServiceTime } from '@/core/serviceTime'
import { foreground } from '@/platform/device/foreground'
import { hostDate } from '@/platform/device/hostDate'

const PATIENCE_MS = 1000

// A browser hides from a page when another host answered. The host of the page keeps the same time.
async function hear(): Promise<void> {
  const from = Date.now()
  hearServiceTime(Date.parse((await hostDate()) ?? ''), from)
}
foreground.listen((isInFront) => isInFront && void hear())

/** Resolves once the time is known, or is long in coming. */
export const hostHeard = Promise.race([hear(), pause(PATIENCE_MS)])
