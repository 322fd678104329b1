import assert from 'node:assert/strict'
import { type BrowserTest, inBoth, type TestContext } from './harness'
import { Talker } from './talker'

const ROOM = 'ABCDEF'

const pageOf = (talker: Talker) => talker.page.frameLocator('iframe')

/** Whether the service's own storage, as pages inside the app see it, still holds a session. */
async function keepsSession(context: TestContext, { page }: Talker): Promise<boolean> {
  const address = `${context.serviceUrl}/privacy?look`
  await page.evaluate((src) => {
    document.body.append(Object.assign(document.createElement('iframe'), { src, hidden: true }))
  }, address)
  const isLoaded = () => page.frames().find((frame) => frame.url() === address)
  while (!isLoaded()) await page.waitForTimeout(50)
  const token = await isLoaded()!.evaluate(() => localStorage.getItem('token'))
  await page.evaluate((src) => document.querySelector(`iframe[src="${src}"]`)?.remove(), address)
  return token !== null
}

async function forgets(context: TestContext, talker: Talker): Promise<void> {
  const until = Date.now() + 10_000
  while (await keepsSession(context, talker)) {
    assert.ok(Date.now() < until, 'the session stays in the storage of the page')
    await talker.page.waitForTimeout(200)
  }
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

/** The last: the server below has a bar of its own that may say the same. */
const callStrip = (talker: Talker) => talker.says('games.inCall').last()

const isThere = (talker: Talker, name: string) => pageOf(talker).locator('.walker', { hasText: name })

/** The page shows who speaks, but the app alone hears. */
async function talkInWorld(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const { token } = context.service.control.signIn({ user: 'emma' })
  const answer = await fetch(`${context.serviceUrl}/api/servers/mine`, {
    headers: { Authorization: `Bearer ${token}` },
  })
  const servers = (await answer.json()) as { id: number; name: string }[]
  const { id } = servers.find(({ name }) => name === 'Dice & Tea')!

  const [emma, liam] = await Promise.all([
    Talker.signIn(context, 'emma', { lang }),
    Talker.signIn(context, 'liam', { lang }),
  ])
  for (const talker of [emma, liam]) {
    await talker.page.goto(new URL(`/server/${id}`, talker.page.url()).href)
    await talker.button('world.entry').click()
  }
  for (const talker of [emma, liam]) {
    await pageOf(talker).getByRole('button', { name: 'Game room' }).click()
    await callStrip(talker).waitFor()
  }
  await pageOf(emma).locator('.speaking', { hasText: 'Liam' }).waitFor()
  await pageOf(liam)
    .getByRole('button', { name: lang === 'fa' ? 'بستن میکروفون' : 'Mute' })
    .click()
  await pageOf(emma).locator('.in-voice:not(.speaking)', { hasText: 'Liam' }).waitFor()

  await pageOf(emma).getByRole('button', { name: 'Game room' }).click()
  await callStrip(emma).waitFor({ state: 'detached' })
  await pageOf(liam).locator('.in-voice', { hasText: 'Emma' }).waitFor({ state: 'detached' })

  // A page that leaves below the call takes only itself away.
  await callStrip(liam).click()
  await liam.button('call.minimize').waitFor()
  const world = liam.page.frames().find((frame) => frame.url().includes('/world/'))
  await world!.evaluate(() => history.pushState(null, '', '/elsewhere'))
  await isThere(emma, 'Liam').waitFor({ state: 'detached' })
  await liam.button('call.minimize').click()
  await liam.button('world.entry').waitFor()
}

/** A page that has been taken over, with all that a frame can try. */
function attack(): void {
  const app = (globalThis as unknown as { ReactNativeWebView: { postMessage(text: string): void } })
    .ReactNativeWebView
  for (const url of [
    'javascript:alert(1)',
    'intent://x/#Intent;end',
    'data:text/html,x',
    'file:///etc/passwd',
  ]) {
    app.postMessage(JSON.stringify({ tavik: 1, type: 'open', url }))
  }
  app.postMessage('{"tavikGo":5}')
  app.postMessage('{"tavik":1,')
  app.postMessage(JSON.stringify({ tavik: 1, type: 'voice', op: 'join', channelId: 1 }))
  for (let count = 0; count < 5000; count += 1)
    app.postMessage(JSON.stringify({ tavik: 1, type: 'path', path: { toString: 1 } }))
  // Another page inside this one speaks to the app behind its back.
  const leave = JSON.stringify({ tavik: 1, type: 'leave', path: '/', url: '/' })
  const srcdoc = `<script>top.postMessage({ tavikFrame: 'message', text: ${JSON.stringify(leave)} }, '*')</script>`
  document.body.append(Object.assign(document.createElement('iframe'), { srcdoc, sandbox: 'allow-scripts' }))
  try {
    top!.location.href = 'https://evil.example/'
  } catch {
    // Refused, as it should be.
  }
}

async function withstand(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.page.getByRole('tab', { name: sara.text('nav.games') }).click()
  const hub = pageOf(sara).getByRole('button', { name: 'New noughts' })
  await hub.waitFor()
  assert.ok(await keepsSession(context, sara), 'the test sees the storage of the page')
  const frame = sara.page.frames().find((one) => one.url().startsWith(`${context.serviceUrl}/games`))
  await frame!.evaluate(attack)
  const microphone = frame!.evaluate(() => navigator.mediaDevices.getUserMedia({ audio: true }))
  await assert.rejects(microphone, /Calls run in the Tavik app/)
  await sara.page.waitForTimeout(500)
  assert.equal(new URL(sara.page.url()).pathname, '/games')
  assert.equal(sara.page.context().pages().length, 1)
  await hub.click()

  context.service.control.ban({ user: 'sara' })
  await sara.button('login.submit').waitFor()
  await forgets(context, sara)
}

async function dieWithPage(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.page.getByRole('tab', { name: sara.text('nav.games') }).click()
  await pageOf(sara).getByRole('button', { name: 'New noughts' }).waitFor()
  await sara.page.goto(new URL('/', sara.page.url()).href)
  await sara.searchField.waitFor()
  await forgets(context, sara)
}

export const tests: BrowserTest[] = [
  ...inBoth('two people play a game that one sent the other', play),
  ...inBoth('two people talk in the world of their server', talkInWorld),
  { name: 'a page that was taken over gets nothing, and no session stays behind', run: withstand },
  { name: 'a page that the app died with keeps no session', run: dieWithPage },
  ...inBoth('something bought outside the app is there on coming back', buy),
]
