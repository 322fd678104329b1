import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { chanceFrom } from '../src/core/testChance'
import { commitsSoFar, listenToDraws } from './drawCounter'
import { Finger } from './fingers'
import type { BrowserTest, OpenOptions, TestContext } from './harness'

class Kit {
  private constructor(
    readonly page: Page,
    readonly finger: Finger,
  ) {}

  static async open(context: TestContext, options: OpenOptions = {}): Promise<Kit> {
    const page = await context.open({ path: '/dev/ui-kit', touch: true, width: 360, height: 780, ...options })
    await listenToDraws(page)
    await page.reload()
    // The splash lies over everything until the logo has played.
    await page.waitForFunction(() => document.elementFromPoint(180, 20)?.closest('[data-testid="ui-kit"]'))
    return new Kit(page, await Finger.on(page))
  }

  /** What an owner does by itself, whatever covers its button. */
  owner = (testID: string) =>
    this.page.evaluate((id) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)?.click(), testID)

  /** One step of a finger that is down. */
  slide = (y: number) => this.finger.move({ x: 180, y }, 1)

  /** Drags from one height to another; the finger stays down when not `released`. */
  async drag(from: number, to: number, { ms = 100, steps = 6, released = true } = {}): Promise<void> {
    await this.finger.down({ x: 180, y: from })
    for (let step = 1; step <= steps; step += 1) {
      await this.slide(from + ((to - from) * step) / steps)
      await this.page.waitForTimeout(ms / steps)
    }
    if (released) await this.finger.up()
  }

  layers = () => this.page.locator('[role=dialog]').count()
  menus = () => this.page.getByRole('menu').count()
  commits = () => commitsSoFar(this.page)

  /** Top edge of the newest card, once it rests. */
  async resting(): Promise<number> {
    let last = NaN
    for (let tries = 0; tries < 60; tries += 1) {
      await this.page.waitForTimeout(50)
      const top = await this.cardTop()
      if (top === last) return top
      last = top
    }
    throw new Error('the card never came to rest')
  }

  /** Waits until it rests there: a card that must come back may first rest where it was let go of. */
  async restingAt(top: number): Promise<void> {
    while ((await this.resting()) !== top) await this.page.waitForTimeout(50)
  }

  cardTop = () =>
    this.page.evaluate(() => {
      const layer = [...document.querySelectorAll('[role=dialog]')].at(-1)
      const parts = [...(layer?.querySelectorAll('div') ?? [])]
      const card = parts.find((part) => getComputedStyle(part).borderTopLeftRadius === '20px')
      return Math.round(card?.getBoundingClientRect().top ?? NaN)
    })

  async gone(): Promise<void> {
    await this.page.waitForFunction(() => !document.querySelector('[role=dialog], [role=menu]'))
  }

  isHeld = () => this.page.getByTestId('ui-kit').evaluate((kit) => kit.closest('[inert]') !== null)

  /** The screen below answers a finger: nothing covers it and nothing holds it still. */
  async expectFree(): Promise<void> {
    assert.equal(await this.isHeld(), false, 'the screen is still held still')
    await this.page.getByTestId('sheet-open').tap()
    await this.page.locator('[role=dialog]').waitFor()
    await this.page.keyboard.press('Escape')
    await this.gone()
  }
}

/**
 * What a touch would meet after a tap at 180, 30: while the layer leaves, and in the frame in which it has gone.
 * Meanwhile the page's clock is slow, or on a busy machine the layer would leave too late for a second tap.
 */
const WATCH_TAPS = `void (globalThis.met = (async () => {
  const met = (x, y) => document.elementFromPoint(x, y)?.closest('[data-testid="ui-kit"]') ? 'free' : 'held'
  await new Promise((resolve) => window.addEventListener('pointerup', resolve, { once: true }))
  const now = performance.now.bind(performance)
  const tapped = now()
  performance.now = () => tapped + (now() - tapped) / 8
  let leaving = 'held'
  for (;;) {
    await new Promise(requestAnimationFrame)
    if (!document.querySelector('[role=dialog], [role=menu]')) break
    if (met(180, 500) === 'free') leaving = 'free'
  }
  const isPair = performance.now() - tapped < 400
  delete performance.now
  return { isPair, leaving, again: met(185, 35), elsewhere: met(180, 500) }
})())`

const OWNERS = [
  'sheet-open',
  'sheet-second',
  'confirm-open',
  'form-open',
  'panel-full',
  'panel-fitted',
  'menu-component',
  'menu-button',
]

async function anyStep(kit: Kit, { below, oneOf }: ReturnType<typeof chanceFrom>): Promise<void> {
  const owner = oneOf(OWNERS)
  const height = 60 + below(700)
  const steps = [
    () => kit.owner(owner),
    () => kit.owner(owner),
    () => kit.page.keyboard.press('Escape'),
    () => kit.page.touchscreen.tap(180, 20 + below(30)),
    () => kit.drag(height, Math.min(775, height + 30 + below(200)), { ms: 20 + below(80), steps: 4 }),
    async () => {
      await kit.drag(height, Math.min(775, height + 60), { ms: 50, steps: 4, released: false })
      await kit.owner(owner)
      await kit.drag(height + 60, height + below(60), { ms: 30, steps: 2 })
    },
  ]
  await oneOf(steps)()
  if (below(3) === 0) await kit.page.waitForTimeout(below(350))
}

export const tests: BrowserTest[] = [
  ...[1, 2].map((seed) => ({
    name: `layers opened, thrown, covered and closed in any order leave nothing behind (${seed})`,
    isLong: true,
    async run(context: TestContext) {
      const kit = await Kit.open(context, { width: seed % 2 ? 360 : 412 })
      const chance = chanceFrom(seed)
      for (let step = 0; step < 80; step += 1) await anyStep(kit, chance)
      for (let tries = 0; tries < 20 && (await kit.layers()) + (await kit.menus()) > 0; tries += 1) {
        await kit.page.keyboard.press('Escape')
        await kit.page.waitForTimeout(400)
      }
      await kit.gone()
      await kit.expectFree()
    },
  })),
  {
    name: 'a sheet that its owner hides under the finger leaves for good',
    async run(context) {
      const kit = await Kit.open(context)
      await kit.owner('sheet-open')
      await kit.resting()
      await kit.drag(560, 600, { released: false })
      await kit.owner('sheet-open')
      await kit.slide(590)
      await kit.page.waitForTimeout(60)
      await kit.slide(580)
      await kit.finger.up()
      await kit.gone()
      await kit.expectFree()
    },
  },
  {
    name: 'a sheet follows the finger, comes back from a short drag and goes with a throw',
    async run(context) {
      const kit = await Kit.open(context)
      await kit.owner('sheet-open')
      const rest = await kit.resting()
      await kit.drag(650, 690, { released: false })
      const caught = await kit.resting()
      await kit.slide(760)
      assert.equal((await kit.resting()) - caught, 70, 'the card must move as far as the finger')
      await kit.slide(695)
      await kit.resting()
      await kit.finger.up()
      await kit.restingAt(rest)
      await kit.drag(560, 640, { ms: 40, steps: 4 })
      await kit.gone()
    },
  },
  {
    name: 'a second tap never falls through what the first one closed, and a tap elsewhere counts',
    async run(context) {
      const kit = await Kit.open(context)
      for (const owner of ['confirm-open', 'sheet-open', 'panel-fitted', 'menu-component']) {
        let met
        do {
          await kit.owner(owner)
          await kit.page.locator('[role=dialog], [role=menu]').first().waitFor()
          await kit.page.waitForTimeout(450)
          await kit.page.evaluate(WATCH_TAPS)
          await kit.page.touchscreen.tap(180, 30)
          met = await kit.page.evaluate<{ isPair: boolean }>('met')
          // On a busy machine the layer may leave too late for a second tap.
        } while (!met.isPair)
        assert.deepEqual(met, { isPair: true, leaving: 'held', again: 'held', elsewhere: 'free' }, owner)
        assert.equal(await kit.isHeld(), false, `${owner} keeps the keys`)
        await kit.page.waitForTimeout(500)
        await kit.expectFree()
      }
    },
  },
  {
    name: 'a press beside the card of a dialog closes it, however wide the window is',
    async run(context) {
      const kit = await Kit.open(context, { touch: false, width: 1200 })
      await kit.owner('confirm-open')
      await kit.page.locator('[role=dialog]').waitFor()
      await kit.page.mouse.click(600, 330)
      assert.equal(await kit.layers(), 1, 'a press on the card itself closed it')
      await kit.page.mouse.click(200, 390)
      await kit.gone()
    },
  },
  {
    name: 'a form takes the focus, and gives it back',
    async run(context) {
      const kit = await Kit.open(context, { touch: false })
      await kit.page.getByTestId('form-open').focus()
      await kit.page.keyboard.press('Enter')
      const focused = () => kit.page.evaluate(() => document.activeElement?.getAttribute('data-testid'))
      await kit.page.getByTestId('form-name').waitFor()
      await kit.page.waitForTimeout(100)
      assert.equal(await focused(), 'form-name')
      await kit.page.keyboard.press('Escape')
      await kit.gone()
      assert.equal(await focused(), 'form-open')
    },
  },
  {
    name: 'an owner that does not answer gets its sheet back',
    async run(context) {
      const kit = await Kit.open(context)
      await kit.owner('sheet-stubborn')
      const rest = await kit.resting()
      await kit.drag(rest + 20, rest + 90, { ms: 40, steps: 4 })
      await kit.restingAt(rest)
    },
  },
  {
    name: 'gestures and animations draw nothing anew in React',
    async run(context) {
      const kit = await Kit.open(context, { hasSplash: true })
      await kit.owner('sheet-open')
      await kit.resting()
      // The first frames belong to the press that the drag takes over.
      await kit.drag(560, 590, { released: false })
      const before = await kit.commits()
      assert.ok(before > 0, 'nothing was counted')
      for (let step = 0; step < 60; step += 1) await kit.slide(590 + (step % 30))
      assert.equal(await kit.commits(), before, 'a drag must not draw the app anew')
      await kit.slide(580)
      await kit.finger.up()
      await kit.resting()
      const settled = await kit.commits()
      assert.ok(settled - before <= 2, `springing back drew the app anew ${settled - before} times`)

      await kit.page.keyboard.press('Escape')
      await kit.gone()
      const closed = await kit.commits()
      assert.ok(closed - settled <= 6, `closing drew the app anew ${closed - settled} times`)
    },
  },
  {
    name: 'with reduced motion everything opens and closes, and nothing travels',
    async run(context) {
      const kit = await Kit.open(context, { reducedMotion: true })
      for (const owner of ['sheet-open', 'panel-full', 'confirm-open', 'menu-component']) {
        await kit.owner(owner)
        await kit.page.locator('[role=dialog], [role=menu]').first().waitFor()
        const places = new Set<number>()
        for (let sample = 0; sample < 12; sample += 1) places.add(await kit.cardTop())
        assert.ok(places.size <= 3, `${owner} travelled over ${[...places].join(', ')}`)
        await kit.page.keyboard.press('Escape')
        await kit.gone()
      }
      await kit.expectFree()
    },
  },
  {
    name: 'a toast raised inside a sheet can be read, and outlives the sheet',
    async run(context) {
      const kit = await Kit.open(context)
      await kit.owner('sheet-open')
      await kit.resting()
      await kit.page.getByText(/Show a toast|نمایش پیام کوتاه/).tap()
      const toast = kit.page.getByText(/A toast reads well|پیام روی برگه/)
      await toast.waitFor()
      const readable = () =>
        toast.evaluate((text) => {
          const { left, top, width, height } = text.getBoundingClientRect()
          const seen = document.elementFromPoint(left + width / 2, top + height / 2)
          return seen !== null && (text.contains(seen) || seen.contains(text))
        })
      await kit.page.waitForTimeout(250)
      assert.ok(await readable(), 'the sheet covers the toast')
      await kit.page.keyboard.press('Escape')
      await kit.gone()
      assert.ok(await readable(), 'the toast went with the sheet')
    },
  },
]
