import type { AppSocket } from '@/core/service/socket'

/**
 * Timers that fire by the usual clock or by the ticks of the call's sound, whichever comes first: in the
 * background a phone holds back the usual ones, but a call still has to ping and to connect again.
 */
export interface ClockTimer {
  clockId: number
  // What the socket's manager asks of timers in Node.
  ref(): ClockTimer
  unref(): ClockTimer
}

interface Entry {
  due: number
  fire: () => void
}

const entries = new Map<number, Entry & { timer: ReturnType<typeof setTimeout> }>()
let lastId = 0

function drop(id: number): boolean {
  clearTimeout(entries.get(id)?.timer)
  return entries.delete(id)
}

export function clockSetTimeout<Args extends unknown[]>(
  callback: (...args: Args) => void,
  delay?: number,
  ...args: Args
): ClockTimer {
  const ms = Math.max(0, Number(delay) || 0)
  lastId += 1
  const id = lastId
  const fire = () => {
    if (drop(id)) callback(...args)
  }
  entries.set(id, { due: Date.now() + ms, fire, timer: setTimeout(fire, ms) })
  const timer: ClockTimer = { clockId: id, ref: () => timer, unref: () => timer }
  return timer
}

export function clockClearTimeout(handle: unknown): void {
  if (handle === null || handle === undefined) return
  const id = (handle as Partial<ClockTimer>).clockId
  if (typeof id === 'number') drop(id)
  else clearTimeout(handle as ReturnType<typeof setTimeout>)
}

/** Gives the number of timers that were due. */
export function runDueTimers(now = Date.now()): number {
  const due = [...entries.values()].filter((entry) => entry.due <= now).sort((a, b) => a.due - b.due)
  for (const { fire } of due) {
    try {
      fire()
    } catch (error) {
      // It is told as any other uncaught error, and the rest still fire.
      setTimeout(() => {
        throw error
      })
    }
  }
  return due.length
}

interface Timers {
  setTimeoutFn?: unknown
  clearTimeoutFn?: unknown
}

/** From now on the connection's own timers, those of its coming back too, run by the call's clock. */
export function driveSocketTimers(socket: AppSocket): boolean {
  const manager = socket.io as unknown as Timers | undefined
  if (typeof manager?.setTimeoutFn !== 'function') return false
  manager.setTimeoutFn = clockSetTimeout
  manager.clearTimeoutFn = clockClearTimeout
  return true
}
