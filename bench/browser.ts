import type { Page } from 'playwright-core'
import { buildApp, buildFolder, launchBrowser } from '../e2e/build'
import { countDraws, drawnWith, listenToDraws } from '../e2e/drawCounter'
import { Phones, serveApp, type TestContext } from '../e2e/harness'
import { Talker } from '../e2e/talker'
import { startService } from '../service/startService'
import { measureCalls } from './calls'
import { measureCrowds, seedCrowds } from './crowds'
import { lostFrames, middle, print, repeat, ROUNDS, slowDown, untilNext, workClock } from './measures'
import { measurePictures, seedPictures } from './pictures'
import { measureServers, seedServers } from './servers'

const untilNextBubble = (page: Page, act: () => Promise<void>) => untilNext(page, 'bubble', act)

/** How long the main thread works until the next new bubble is painted. */
async function workForNextBubble(page: Page, act: () => Promise<void>): Promise<number> {
  const worked = await workClock(page)
  let before = NaN
  await untilNextBubble(page, async () => {
    before = await worked()
    await act()
  })
  return (await worked()) - before
}

/** The whole app, with a chat of ordinary length. */
async function measureChat(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  const { page } = sara
  await listenToDraws(page)
  await page.reload()
  const row = sara.row('Emma Clarke')
  const open = await repeat(
    page,
    () => untilNextBubble(page, () => row.click()),
    async () => {
      await sara.button('common.back').click()
      await row.click({ trial: true })
    },
  )
  print('opening a chat, to its first painted message', open)

  await row.click()
  await sara.bubble('breakfast').waitFor()
  const conversationId = Number(new URL(page.url()).pathname.split('/').pop())
  await countDraws(page, 'message', 'showAvatar')
  const payload = { conversationId, type: 'text', content: 'Landed!' }
  context.service.control.act({ user: 'emma', event: 'message:send', payload })
  await sara.bubble('Landed!').waitFor()
  await page.waitForTimeout(500)
  print('bubbles drawn for an incoming message', (await drawnWith(page, 'message')).length)
  await countDraws(page, 'message', 'showAvatar')
  await sara.field.pressSequentially('typing ten')
  print('bubbles drawn for ten typed letters', (await drawnWith(page, 'message')).length)

  // Counting takes time of its own.
  await countDraws(page)
  const send = await repeat(
    page,
    () => untilNextBubble(page, () => sara.field.press('Enter')),
    () => sara.field.fill('x'),
  )
  print('sending, to the painted bubble', send)
}

/** Without the checks of a real click, which are work as well. */
const tap = (page: Page, id: string) => () =>
  page.getByTestId(id).evaluate((button: HTMLElement) => button.click())

/** How much longer a chat takes than the same list with plain texts in it. */
async function compareWithPlain(context: TestContext): Promise<void> {
  const pages: Page[] = []
  for (const path of ['/dev/long-list', '/dev/long-list?plain=1']) {
    const page = await context.open({ path })
    await page.getByTestId('bubble').first().waitFor()
    await page.waitForTimeout(2000)
    pages.push(page)
  }
  const measures = {
    'opening, to the first painted one': (page: Page) => untilNextBubble(page, tap(page, 'list-reopen')),
    'work of the main thread to open': (page: Page) => workForNextBubble(page, tap(page, 'list-reopen')),
    'receiving, to the painted bubble': (page: Page) => untilNextBubble(page, tap(page, 'list-other')),
    'work of the main thread to receive one': (page: Page) =>
      workForNextBubble(page, tap(page, 'list-other')),
  }
  for (const rate of [1, 4]) {
    for (const page of pages) await slowDown(page, rate)
    for (const [what, measure] of Object.entries(measures)) {
      const times: number[][] = pages.map(() => [])
      // In turns, so that what else the machine does weighs on both alike.
      for (let round = 0; round < ROUNDS; round += 1) {
        for (const [at, page] of pages.entries()) {
          await page.bringToFront()
          times[at]?.push(await measure(page))
          await page.waitForTimeout(300 * rate)
        }
      }
      const [chat = NaN, plain = NaN] = times.map(middle)
      const share = `${chat.toFixed(0)} ms, ${(chat / plain).toFixed(2)} times the plain ${plain.toFixed(0)} ms`
      print(`5,000 messages${rate > 1 ? ', slow' : ''}: ${what}`, share)
    }
  }
}

/** The list alone, with 5,000 messages. */
async function measureScrolling(context: TestContext): Promise<void> {
  const page = await context.open({ path: '/dev/long-list' })
  await page.getByTestId('bubble').first().waitFor()
  await page.waitForTimeout(2000)
  print('5,000 messages: frames lost while scrolling through', await lostFrames(page, -1))
  await tap(page, 'list-reopen')()
  await page.waitForTimeout(2000)
  await slowDown(page, 4)
  print('the same with the processor four times slower', await lostFrames(page, -1, 300))
}

const MEASURES = [
  measureChat,
  compareWithPlain,
  measureScrolling,
  measureCrowds,
  measurePictures,
  measureServers,
  measureCalls,
]
const SEEDS = new Map([
  [measureCrowds, seedCrowds],
  [measurePictures, seedPictures],
  [measureServers, seedServers],
])

/** What the app costs in a browser; run it on a machine that does nothing else. */
export async function measureBrowser(): Promise<void> {
  buildApp({ reuse: process.argv.includes('--no-build') })
  const browser = await launchBrowser()
  const wanted = process.argv.slice(2).filter((word) => !word.startsWith('--'))
  for (const measure of MEASURES) {
    if (!wanted.every((word) => measure.name.includes(word))) continue
    const service = await startService({ port: 0, seed: SEEDS.get(measure) })
    const app = await serveApp(buildFolder, service.url)
    const phones = new Phones(browser, app.url)
    const open = phones.open.bind(phones)
    await measure({ browser, baseUrl: app.url, serviceUrl: service.url, service, open })
    await phones.close()
    app.close()
    await service.close()
  }
  await browser.close()
}
