/** The longest that deferred work waits for the boot splash. */
export const BOOT_GATE_MAX_MS = 15_000

let done = false
const waiting: (() => void)[] = []

/** Runs the work once the user sees the app. */
export function afterBoot(work: () => void): void {
  if (done) {
    work()
    return
  }
  let ran = false
  const runOnce = () => {
    if (ran) return
    ran = true
    clearTimeout(timer)
    try {
      work()
    } catch {
      // The work behind it still runs.
    }
  }
  const timer = setTimeout(runOnce, BOOT_GATE_MAX_MS)
  waiting.push(runOnce)
}

export function markBootDone(): void {
  done = true
  for (const run of waiting.splice(0)) run()
}
