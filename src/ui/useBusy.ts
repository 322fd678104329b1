import { useRef, useState } from 'react'

/** A task that gives true has done away with its form, which stays busy until it is gone. */
type Task = () => Promise<boolean | void>

/** Runs one task at a time; what is asked for meanwhile is dropped. */
export function useBusy(): { busy: boolean; run: (task: Task) => Promise<void> } {
  const running = useRef(false)
  const [busy, setBusy] = useState(false)
  async function run(task: Task): Promise<void> {
    if (running.current) return
    running.current = true
    setBusy(true)
    let leaves: boolean | void = false
    try {
      leaves = await task()
    } finally {
      running.current = leaves === true
      setBusy(leaves === true)
    }
  }
  return { busy, run }
}
