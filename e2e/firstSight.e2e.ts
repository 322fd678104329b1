import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import type { BrowserTest, TestContext } from './harness'

const PIXEL = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPj/HwADBwIAMCbHYQAAAABJRU5ErkJggg==',
  'base64',
)

const kit = (context: TestContext) => context.open({ path: '/dev/ui-kit', reducedMotion: true })
/** The refused fields of the page are alerts, too; a toast waits its turn to be read out. */
const toastOf = (page: Page) => page.locator('[role=alert][aria-live=polite]')
const press = (page: Page, testID: string) => page.getByTestId(testID).click()

/** In the page itself: on a busy machine the test sees the logo late. */
function timeIntro(): void {
  let begun = 0
  const observer = new MutationObserver(() => {
    const cover = document.querySelector('[data-testid=boot-splash]')
    if (!begun && cover?.querySelector('svg')) begun = performance.now()
    if (!begun || cover) return
    Object.assign(window, { introMs: performance.now() - begun })
    observer.disconnect()
  })
  observer.observe(document, { childList: true, subtree: true })
}

async function opens(context: TestContext): Promise<void> {
  const page = await context.open({ path: '/favicon.ico', hasSplash: true })
  await page.addInitScript(timeIntro)
  await page.goto(`${context.baseUrl}/dev/ui-kit`)
  const shownMs = await page.waitForFunction(() => Reflect.get(window, 'introMs') as number | undefined)
  assert.ok(Number(await shownMs.jsonValue()) > 1500, 'the intro plays to its end')
  assert.equal(await page.locator('#splash').count(), 0)
  await press(page, 'toast-short')
  await toastOf(page).waitFor()
}

async function opensStill(context: TestContext): Promise<void> {
  const page = await context.open({ path: '/dev/ui-kit', reducedMotion: true, hasSplash: true })
  await page.locator('#splash').waitFor({ state: 'detached' })
  assert.equal(await page.getByTestId('boot-splash').count(), 0)
}

/** A toast raised while another flies off under the finger must not inherit its hold. */
async function letsToastsGo(context: TestContext): Promise<void> {
  const page = await context.open({ path: '/dev/ui-kit' })
  await press(page, 'toast-long')
  const card = toastOf(page)
  await card.getByText('فرستاده نشد').waitFor()
  await page.waitForTimeout(400)
  await page.mouse.move(190, 40)
  await page.mouse.down()
  await page.mouse.move(190, 5, { steps: 5 })
  await page.mouse.up()
  await page.getByTestId('toast-short').evaluate((button: HTMLElement) => button.click())
  await card.getByText('ذخیره شد').waitFor()
  await card.waitFor({ state: 'detached', timeout: 4000 })
}

async function holdsToasts(context: TestContext): Promise<void> {
  const page = await kit(context)
  await press(page, 'toast-short')
  const card = toastOf(page)
  await card.hover()
  await page.mouse.down()
  await page.waitForTimeout(3000)
  assert.equal(await card.count(), 1)
  await page.mouse.up()
  await card.waitFor({ state: 'detached', timeout: 2000 })
}

async function triesANewPicture(context: TestContext): Promise<void> {
  const page = await context.open()
  await page.route('**/uploads/ui-kit-1.png', (route) => route.abort())
  await page.route('**/uploads/ui-kit-2.png', (route) =>
    route.fulfill({ body: PIXEL, contentType: 'image/png' }),
  )
  await page.goto(`${context.baseUrl}/dev/ui-kit`)
  const avatar = page.getByTestId('avatar-picture')
  await avatar.getByText('ن').waitFor()
  await press(page, 'avatar-next')
  await avatar.locator('img').waitFor()
  await avatar.getByText('ن').waitFor({ state: 'detached' })
}

async function watchesTheForm(context: TestContext): Promise<void> {
  const page = await kit(context)
  const paws = () =>
    page
      .getByTestId('mascot')
      .evaluate((stage) =>
        [...stage.querySelectorAll('path')]
          .filter((path) => path.getAttribute('fill')?.includes('mascot-paw'))
          .map((path) => Number(getComputedStyle(path.closest('svg')!.parentElement!).opacity)),
      )
  assert.deepEqual(await paws(), [0, 0])
  await press(page, 'mascot-secret')
  await page.waitForTimeout(600)
  assert.deepEqual(await paws(), [1, 1])
  await press(page, 'mascot-leave')
  await page.waitForTimeout(600)
  assert.deepEqual(await paws(), [0, 0])
}

export const tests: BrowserTest[] = [
  { name: 'the logo plays once and makes way', run: opens },
  { name: 'the splash stands still for those who want no motion', run: opensStill },
  { name: 'a toast that is swiped away leaves no hold behind', run: letsToastsGo },
  { name: 'a toast stays as long as a finger holds it', run: holdsToasts },
  { name: 'an avatar whose picture failed shows the next one', run: triesANewPicture },
  { name: 'the cat covers its eyes for a secret', run: watchesTheForm },
]
