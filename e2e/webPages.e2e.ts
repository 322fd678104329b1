import assert from 'node:assert/strict'
import type { BrowserTest, TestContext } from './harness'
import { Talker } from './talker'

const ROOM = 'ABCDEF'

const pageOf = (talker: Talker) => talker.page.frameLocator('iframe')

/** What the service's own storage holds of the session, seen from another page of it. */
async function keptSession(context: TestContext, talker: Talker): Promise<string | null> {
  const frame = talker.page.frames().find((one) => one.url().startsWith(context.serviceUrl))
  return frame ? frame.evaluate(() => localStorage.getItem('token')) : null
}

async function play(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const [sara, emma] = await Promise.all([
    Talker.signIn(context, 'sara', { lang }),
    Talker.signIn(context, 'emma', { lang }),
  ])
  await sara.row('Emma Clarke').click()
  const link = `${context.serviceUrl}/games/${ROOM}`
  await sara.write(link)
  await emma.row(link).click()
  await sara.bubble(link).getByText(link).click()
  await pageOf(sara)
    .getByText(lang === 'fa' ? 'منتظر' : 'Waiting')
    .waitFor()
  await emma.bubble(link).getByText(link).click()
  await pageOf(sara)
    .getByText(lang === 'fa' ? 'نوبت توست' : 'Your turn')
    .waitFor()

  for (const [player, field] of [
    [sara, '1'],
    [emma, '4'],
    [sara, '2'],
    [emma, '5'],
    [sara, '3'],
  ] as const) {
    const cell = pageOf(player).getByRole('button', { name: field, exact: true })
    await cell.click()
    await cell.getByText(player === sara ? '✕' : '◯').waitFor()
  }
  await pageOf(emma)
    .getByText(lang === 'fa' ? 'برد' : 'won')
    .waitFor()

  // The first back goes to the hub inside the page, the second one leaves it.
  await sara.page.keyboard.press('Escape')
  await pageOf(sara)
    .getByRole('button', { name: lang === 'fa' ? 'دوز تازه' : 'New noughts' })
    .waitFor()
  await sara.page.keyboard.press('Escape')
  await sara.bubble(link).waitFor()
  await sara.page.locator('iframe').waitFor({ state: 'detached' })
}

async function buy(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang, path: '/shop' })
  await sara.page.goto(new URL('/shop', sara.page.url()).href)
  const outside = sara.page.context().waitForEvent('page')
  await pageOf(sara)
    .getByRole('button', { name: lang === 'fa' ? 'تومان' : 'tomans' })
    .first()
    .click()
  const bank = await outside
  await bank.getByRole('button').click()
  await bank.getByText('Paid').waitFor()
  await bank.close()
  await sara.page.bringToFront()
  await pageOf(sara)
    .getByRole('button', { name: lang === 'fa' ? 'پوشیدن' : 'Wear' })
    .click()
  await pageOf(sara)
    .getByRole('button', { name: lang === 'fa' ? 'درآوردن' : 'Take off' })
    .waitFor()
}

const inBoth = (name: string, run: (context: TestContext, lang: 'fa' | 'en') => Promise<void>) =>
  (['fa', 'en'] as const).map((lang) => ({
    name: `${name} (${lang})`,
    run: (context: TestContext) => run(context, lang),
  }))

export const tests: BrowserTest[] = [
  ...inBoth('two people play a game that one sent the other', play),
  ...inBoth('something bought outside the app is there on coming back', buy),
]
