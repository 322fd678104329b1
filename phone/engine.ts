import { WebSocket } from 'ws'
import { pause } from '@/core/pause'

export type Run = (...args: unknown[]) => unknown

const FRAME_MS = 16

export const soon = (run: Run, ...args: unknown[]): void => queueMicrotask(() => run(...args))

/** On a phone motion runs in an engine of its own. Here it shares the app's. */
export const worklets = { __esModule: true, scheduleOnRN: soon, scheduleOnUI: soon }

/** What the engine of a phone has by itself, or the packages for the line make of it. */
export const engine = {
  ...{ ArrayBuffer, Uint8Array, TextEncoder, atob, btoa, queueMicrotask },
  ...{ clearTimeout, clearInterval, clearImmediate, cancelAnimationFrame: clearTimeout },
  HermesInternal: { hasPromise: () => true },
  // The motion package then keeps time by this clock.
  jest: {},
  _getAnimationTimestamp: () => performance.now(),
}

/** They do nothing more once the program has ended. */
export const timersOf = (phone: { isOver: boolean }) => {
  const whileAlive =
    (run: Run): Run =>
    (...args) => {
      if (!phone.isOver) run(...args)
    }
  return {
    setTimeout: (run: Run, ms: number, ...args: unknown[]) => setTimeout(whileAlive(run), ms, ...args),
    setInterval: (run: Run, ms: number, ...args: unknown[]) => setInterval(whileAlive(run), ms, ...args),
    setImmediate: (run: Run, ...args: unknown[]) => setImmediate(whileAlive(run), ...args),
    requestAnimationFrame: (run: Run) =>
      setTimeout(
        whileAlive(() => run(performance.now())),
        FRAME_MS,
      ),
  }
}

/** Whatever goes over it takes its time, each way. */
export const lineOf = (phone: { delayMs: number; lines: Set<WebSocket> }) => ({
  WebSocket: class extends WebSocket {
    constructor(url: string, protocols?: string[]) {
      super(url, protocols)
      phone.lines.add(this)
    }
    override emit(event: string, ...args: unknown[]): boolean {
      if (event === 'close') phone.lines.delete(this)
      if (event !== 'message') return super.emit(event, ...args)
      setTimeout(() => super.emit(event, ...args), phone.delayMs)
      return true
    }
    override send(data: string | Buffer): void {
      setTimeout(() => super.send(data), phone.delayMs)
    }
    override close(): void {
      setTimeout(() => super.close(), phone.delayMs)
    }
  },
  async fetch(url: string, { signal, ...request }: RequestInit = {}) {
    const ending = new AbortController()
    signal?.addEventListener('abort', () => ending.abort())
    await pause(phone.delayMs)
    const answer = await fetch(url, { ...request, signal: ending.signal })
    await pause(phone.delayMs)
    return answer
  },
})
