import type { Page } from 'playwright-core'

/** In a frame: a hard fling, at which 5,000 messages pass in half a minute. */
const SCROLL_PX = 160

export const middle = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[values.length >> 1] ?? NaN

export const print = (what: string, value: string | number) => console.log(what.padEnd(64) + value)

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
  const lost = gaps.reduce((sum, gap) => sum + Math.max(0, Math.round((gap * 60) / 1000) - 1), 0)
  return `${lost} of ${gaps.length + lost}`
}
