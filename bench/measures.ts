import type { Browser, Page } from 'playwright-core'

/** In a frame: a hard fling, at which 5,000 messages pass in half a minute. */
const SCROLL_PX = 160
export const ROUNDS = 9

type Timed = typeof globalThis & { painted: Promise<number> }

export const middle = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[values.length >> 1] ?? NaN

export const print = (what: string, value: string | number) => console.log(what.padEnd(64) + value)

/** A clock that goes while the page's main thread works, in ms; what else the machine does leaves it alone. */
export async function workClock(page: Page): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? NaN)
  }
}

/** The same for all of the browser's processes: sound has threads of its own. */
export async function browserClock(browser: Browser): Promise<() => Promise<number>> {
  const session = await browser.newBrowserCDPSession()
  return async () => {
    const { processInfo } = await session.send('SystemInfo.getProcessInfo')
    return 1000 * processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
  }
}

export async function slowDown(page: Page, rate: number): Promise<void> {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate })
}

/** Measures from the next click or key to the end of the first frame that shows another `part` than before. */
export async function untilNext(page: Page, part: string, act: () => Promise<void>): Promise<number> {
  await page.evaluate((part) => {
    const known = new Set(document.querySelectorAll(`[data-testid=${part}]`))
    const painted = (async () => {
      const act = await new Promise<Event>((resolve) => {
        for (const kind of ['click', 'keydown'])
          addEventListener(kind, resolve, { capture: true, once: true })
      })
      for (;;) {
        await new Promise(requestAnimationFrame)
        // Behind the frame; the browser holds ordinary tasks back for some time after an input.
        await scheduler.postTask(() => {}, { priority: 'user-blocking' })
        const all = [...document.querySelectorAll(`[data-testid=${part}]`)]
        if (all.some((one) => !known.has(one))) return performance.now() - act.timeStamp
      }
    })()
    Object.assign(globalThis, { painted })
  }, part)
  await act()
  return page.evaluate(() => (globalThis as Timed).painted)
}

export async function repeat(
  page: Page,
  measure: () => Promise<number>,
  after?: () => Promise<void>,
): Promise<string> {
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round += 1) {
    times.push(await measure())
    await after?.()
    await page.waitForTimeout(300)
  }
  return `${middle(times).toFixed(0)} ms`
}

function lostOf(gaps: number[]): string {
  const lost = gaps.reduce((sum, gap) => sum + Math.max(0, Math.round((gap * 60) / 1000) - 1), 0)
  return `${lost} of ${gaps.length + lost}`
}

/** Frames lost from now on, whatever happens meanwhile. */
export async function lostWithin(page: Page, ms: number): Promise<string> {
  const gaps = await page.evaluate(async (ms) => {
    const gaps: number[] = []
    const start = await new Promise<number>(requestAnimationFrame)
    for (let last = start; last < start + ms;) {
      const now = await new Promise<number>(requestAnimationFrame)
      gaps.push(now - last)
      last = now
    }
    return gaps
  }, ms)
  return lostOf(gaps)
}

/** Scrolls the tallest list on the page through, from where it stands: 1 downwards, -1 upwards. */
export async function lostFrames(page: Page, way: 1 | -1, most = Infinity): Promise<string> {
  const gaps = await page.evaluate(
    async ([step, most]) => {
      // Without functions that have names: the bundler wraps those in helpers that the page lacks.
      const [list] = [...document.querySelectorAll('div')]
        .filter((one) => /auto|scroll/.test(getComputedStyle(one).overflowY))
        .sort((a, b) => b.scrollHeight - b.clientHeight - (a.scrollHeight - a.clientHeight))
      const gaps: number[] = []
      let last = await new Promise<number>(requestAnimationFrame)
      for (let before = NaN; list && list.scrollTop !== before && gaps.length < most;) {
        before = list.scrollTop
        list.scrollTop += step
        const now = await new Promise<number>(requestAnimationFrame)
        gaps.push(now - last)
        last = now
      }
      return gaps
    },
    [way * SCROLL_PX, most] as const,
  )
  return lostOf(gaps)
}
