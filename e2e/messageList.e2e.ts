import assert from 'node:assert/strict'
import type { Locator, Page } from 'playwright-core'
import { countDraws, drawnWith, listenToDraws } from './drawCounter'
import { Finger } from './fingers'
import type { BrowserTest, TestContext } from './harness'
import { Talker } from './talker'

// Sara and Omid have written to each other more than five thousand times.
const FRIEND = 'امید'
const NEWEST = 'پنجشنبه ۷ صبح'
const MIDDLE = { x: 195, y: 420 }

async function openLongChat(context: TestContext): Promise<Talker> {
  const sara = await Talker.signIn(context, 'sara', { touch: true })
  await sara.row(FRIEND).click()
  await sara.bubble(NEWEST).waitFor()
  // Those out of sight come a moment later, without a finger that asks for them.
  await sara.page.waitForFunction(() =>
    [...document.querySelectorAll('[data-testid=bubble]')].some(
      (one) => one.getBoundingClientRect().bottom < -200,
    ),
  )
  return sara
}

/** Omid writes from a phone that nobody sees. */
function omidSends(context: TestContext, sara: Talker, message: object): void {
  const conversationId = Number(new URL(sara.page.url()).pathname.split('/').pop())
  const payload = { conversationId, ...message }
  context.service.control.act({ user: 'omid', event: 'message:send', payload })
}
const omidWrites = (context: TestContext, sara: Talker, content: string) =>
  omidSends(context, sara, { type: 'text', content })

async function middleOf(what: Locator): Promise<{ x: number; y: number }> {
  const box = await what.boundingBox()
  assert.ok(box, 'it is not on the screen')
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
}

type Watching = typeof globalThis & { watched: { places: number[]; stop(): void } }

/** Notes in every frame where the bubble in the middle of the screen stands. */
const watchMiddle = (page: Page) =>
  page.evaluate(({ x, y }) => {
    const near = [0, 30, -30, 60, -60, 90, -90].map((dy) =>
      [50, x, 330].map((at) => document.elementFromPoint(at, y + dy)?.closest('[data-testid=bubble]')),
    )
    const bubble = near.flat().find(Boolean)
    if (!bubble) throw new Error('no bubble in the middle of the screen')
    const places: number[] = []
    let on = true
    // Looks behind each frame: within one the list may still be at work.
    const frames = new MessageChannel()
    frames.port1.onmessage = () => {
      if (!on) return
      places.push(bubble.isConnected ? bubble.getBoundingClientRect().top : NaN)
      requestAnimationFrame(() => frames.port2.postMessage(null))
    }
    frames.port2.postMessage(null)
    Object.assign(globalThis, {
      watched: {
        places,
        stop() {
          on = false
        },
      },
    })
  }, MIDDLE)

/** The places where that bubble has stood. */
const watchedPlaces = (page: Page) =>
  page.evaluate(async () => {
    const { watched } = globalThis as Watching
    for (let frame = 0; frame < 12; frame += 1) await new Promise(requestAnimationFrame)
    watched.stop()
    return watched.places
  })

/** How far it has moved at most, in px. */
async function movement(page: Page): Promise<number> {
  const places = await watchedPlaces(page)
  return Math.max(...places) - Math.min(...places)
}

/** A busy machine shows few frames of a motion, so it lasts for more of them. */
async function slowMotionDown(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page)
  await session.send('Animation.setPlaybackRate', { playbackRate: 0.1 })
}

/** The last message that stands whole above the composer, and how far above. */
const lowest = (page: Page) =>
  page.evaluate(() => {
    const end = document.querySelector('[data-testid=composer]')?.getBoundingClientRect().top ?? 0
    const [last] = [...document.querySelectorAll('[data-testid=bubble]')]
      .map((one) => ({ text: one.textContent, above: end - one.getBoundingClientRect().bottom }))
      .filter((one) => one.above > 0)
      .sort((a, b) => a.above - b.above)
    return last && `${last.text} ${Math.round(last.above)}`
  })

/** Until nothing on the screen has moved for some frames. */
const rest = (page: Page) =>
  page.evaluate(async () => {
    for (let same = 0, last = NaN; same < 8;) {
      await new Promise(requestAnimationFrame)
      const now = document.querySelector('[data-testid=bubble]')?.getBoundingClientRect().top ?? 0
      same = now === last ? same + 1 : 0
      last = now
    }
  })

/** Lets older messages wait; gives what lets them go. */
async function holdOlder(page: Page): Promise<(() => void)[]> {
  const held: (() => void)[] = []
  await page.route('**/messages?*before*', async (route) => {
    await new Promise<void>((release) => held.push(release))
    await route.continue()
  })
  return held
}

async function keepsItsPlace(context: TestContext): Promise<void> {
  const sara = await openLongChat(context)
  const { page } = sara
  await sara.sees(NEWEST)

  const finger = await Finger.on(page)
  for (let fetched = 0; fetched < 5; fetched += 1) {
    const held = await holdOlder(page)
    while (held.length === 0) {
      await finger.drag({ x: 195, y: 250 }, { x: 195, y: 700 }, 6)
      await rest(page)
    }
    // Every other time the messages come while the finger still holds the list.
    const isHeld = fetched % 2 === 1
    if (isHeld) {
      await finger.pull({ x: 195, y: 300 }, { x: 195, y: 360 })
      await rest(page)
    }
    await watchMiddle(page)
    const arrived = page.waitForResponse(/messages\?.*before/)
    held.forEach((release) => release())
    await (await arrived).finished()
    const moved = await movement(page)
    assert.ok(moved <= 2, `older messages moved the others by ${moved} px`)
    if (isHeld) await finger.up()
    await page.unroute('**/messages?*before*')
  }

  const before = await lowest(page)
  await page.setViewportSize({ width: 390, height: 500 })
  await rest(page)
  assert.equal(await lowest(page), before, 'a keyboard covers what was read')
  await page.setViewportSize({ width: 390, height: 844 })
  await rest(page)

  await watchMiddle(page)
  omidWrites(context, sara, 'تازه رسیدم خونه')
  omidWrites(context, sara, 'بیداری؟')
  await page.getByRole('button', { name: sara.text('chat.newMessages_other').replace('{n}', '۲') }).waitFor()
  const moved = await movement(page)
  assert.ok(moved <= 1, `new messages moved the others by ${moved} px`)

  await page.getByTestId('scroll-down').click()
  await sara.sees('بیداری؟')
  await rest(page)
  omidWrites(context, sara, `${'یه چیز دیگه\n'.repeat(9)}فردا زنگ می\u200cزنم`)
  await sara.sees('فردا زنگ می\u200cزنم')
  await rest(page)
  assert.equal(await sara.button('chat.scrollToBottom').count(), 0, 'a high message leaves the end behind')
}

async function standsWhereItWas(context: TestContext): Promise<void> {
  const sara = await openLongChat(context)
  const { page } = sara
  const finger = await Finger.on(page)
  await finger.drag({ x: 195, y: 250 }, { x: 195, y: 700 })
  await rest(page)
  const places = () =>
    page.getByTestId('bubble').evaluateAll((all) => all.map((one) => one.getBoundingClientRect().top))
  const before = await places()
  await sara.title.click()
  await page.waitForURL(/chat-info/)
  await page.goBack()
  await sara.bubble(NEWEST).or(page.getByTestId('bubble')).first().waitFor()
  await rest(page)
  assert.deepEqual(await places(), before)
}

async function staysAtTheEndInTurnedWindow(context: TestContext): Promise<void> {
  const sara = await openLongChat(context)
  const { page } = sara
  // Their lines break anew while the view, of which the panel leaves little, gets higher.
  const news = 'این یک متن بلند است که در چند خط می\u200cشکند و جای بیشتری می\u200cگیرد تا فهرست بلندتر شود.'
  for (let more = 1; more <= 20; more += 1) omidWrites(context, sara, `${more}. ${news}`)
  await page.reload()
  await sara.sees('20.')
  await page.waitForTimeout(1000)
  await sara.button('chat.emoji').click()
  await page.getByTestId('emoji-panel').waitFor()
  await rest(page)
  const newest = await lowest(page)
  await page.setViewportSize({ width: 844, height: 390 })
  await page.waitForTimeout(1000)
  await page.setViewportSize({ width: 390, height: 844 })
  await page.waitForTimeout(1000)
  assert.equal(await lowest(page), newest, 'a turned window leaves the newest message')
}

async function staysInTurnedWindow(context: TestContext): Promise<void> {
  const sara = await openLongChat(context)
  const { page } = sara
  const finger = await Finger.on(page)
  // Older messages come while the window turns, and take the day from the row that was the oldest.
  const held = await holdOlder(page)
  for (let drag = 0; drag < 12; drag += 1) await finger.drag({ x: 195, y: 250 }, { x: 195, y: 700 }, 6)
  await rest(page)
  const seen = (from: number, to: number) =>
    page
      .getByTestId('bubble')
      .evaluateAll(
        (all, [from, to]) =>
          all
            .map((one) => ({ text: one.textContent, top: one.getBoundingClientRect().top }))
            .filter(({ top }) => top > from && top < to),
        [from, to] as const,
      )
  const before = await seen(100, 700)
  for (let turn = 0; turn < 2; turn += 1) {
    await page.setViewportSize({ width: 844, height: 390 })
    // Two frames later the page knows of its turn.
    await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))))
    held.splice(0).forEach((release) => release())
    await rest(page)
    await page.setViewportSize({ width: 390, height: 844 })
    await rest(page)
  }
  const after = new Map((await seen(90, 710)).map(({ text, top }) => [text, top]))
  for (const { text, top } of before) {
    const moved = Math.abs((after.get(text) ?? NaN) - top)
    assert.ok(moved <= 2, `turning the phone moved “${text}” by ${moved} px`)
  }
}

/** Rows that nobody has seen yet are lower than the list takes them to be. */
async function comesDownToTheNewest(context: TestContext): Promise<void> {
  const sara = await openLongChat(context)
  const { page } = sara
  await rest(page)
  await page.mouse.move(MIDDLE.x, MIDDLE.y)
  for (const [up, last] of [
    [700, 'اوکی'],
    [1500, 'باشه'],
  ] as const) {
    await page.mouse.wheel(0, -up)
    await rest(page)
    for (const words of ['۱', '۲', '۳', '۴', '۵', last]) omidWrites(context, sara, words)
    await page.getByTestId('scroll-down').click()
    await sara.sees(last)
    await page.waitForTimeout(500)
    await rest(page)
    assert.match((await lowest(page)) ?? '', new RegExp(`^${last}`))
  }
}

/** The list has not measured it yet: until then it does not know that the message has no room. */
async function jumpsToTheBeginning(context: TestContext): Promise<void> {
  const sara = await openLongChat(context)
  const { page } = sara
  const lines = Array.from({ length: 60 }, (_, at) => `خط ${at}`).join('\n')
  omidWrites(context, sara, `آغاز\n${lines}`)
  const replyTo = context.service.service.world.lastId.message
  for (let more = 0; more < 45; more += 1) omidWrites(context, sara, 'باشه')
  omidSends(context, sara, { type: 'text', content: 'همین', replyTo })
  await page.reload()
  await sara.sees('همین')
  await rest(page)
  await sara.button('chat.jumpToReply').last().click()
  await page.waitForTimeout(500)
  await rest(page)
  const title = await sara.title.boundingBox()
  const long = await sara.bubble('آغاز').first().boundingBox()
  assert.ok(title && long && long.y > title.y + title.height, `it begins at ${long?.y} px`)
}

/** A view that grows by more than what is left below would be pushed to the end. */
async function staysNearTheNewest(context: TestContext): Promise<void> {
  const sara = await openLongChat(context)
  const { page } = sara
  const panel = page.getByTestId('emoji-panel')
  await rest(page)
  await page.mouse.move(MIDDLE.x, MIDDLE.y)
  await page.mouse.wheel(0, -200)
  await rest(page)
  const before = await lowest(page)
  await page.setViewportSize({ width: 390, height: 500 })
  await rest(page)
  await page.setViewportSize({ width: 390, height: 844 })
  await rest(page)
  assert.equal(await lowest(page), before, 'a keyboard that goes leads to the end')
  await sara.button('chat.emoji').click()
  await panel.waitFor()
  await rest(page)
  await page.keyboard.press('Escape')
  await panel.waitFor({ state: 'detached' })
  await rest(page)
  assert.equal(await lowest(page), before, 'a panel that goes leads to the end')

  await page.mouse.move(MIDDLE.x, MIDDLE.y)
  await page.mouse.wheel(0, 1000)
  await rest(page)
  await page.mouse.wheel(0, -80)
  await rest(page)
  assert.equal(await sara.button('chat.scrollToBottom').count(), 0)
  omidWrites(context, sara, 'رسیدی؟')
  omidWrites(context, sara, 'الو؟')
  await page.getByRole('button', { name: sara.text('chat.newMessages_other').replace('{n}', '۲') }).waitFor()
}

/** On a slow device the rows that a scroll brings get their heights after it, and nothing tells of that. */
async function staysOnSlowDevice(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { width: 1280, height: 800 })
  const { page } = sara
  await sara.row(FRIEND).click()
  await sara.bubble(NEWEST).waitFor()
  for (let at = 0; at < 45; at += 1) omidWrites(context, sara, `${at}${'\nخط'.repeat(at % 3 ? 0 : 12)}`)
  await page.reload()
  await sara.sees('44')
  await rest(page)
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await page.mouse.move(MIDDLE.x, MIDDLE.y)
  for (let times = 0; times < 5; times += 1) {
    await page.mouse.wheel(0, -700)
    await page.waitForTimeout(500)
    await rest(page)
    const before = await lowest(page)
    await page.setViewportSize({ width: 1280, height: 500 })
    await page.waitForTimeout(200)
    await rest(page)
    assert.equal(await lowest(page), before, 'a lower window shows another place')
    await page.setViewportSize({ width: 1280, height: 800 })
    await page.waitForTimeout(200)
    await rest(page)
  }
}

async function fingersOnBubbles(context: TestContext): Promise<void> {
  const sara = await openLongChat(context)
  const { page } = sara
  const finger = await Finger.on(page)
  const quoted = page.getByTestId('composer').getByText(NEWEST)
  await rest(page)

  const at = await middleOf(sara.bubble(NEWEST))
  const aside = { x: at.x - 80, y: at.y }
  await finger.pull(at, aside)
  await finger.move({ x: at.x - 20, y: at.y })
  await finger.up()
  await rest(page)
  assert.equal(await quoted.count(), 0, 'a swipe that was taken back replied')
  await finger.drag(at, aside)
  await quoted.waitFor()
  await sara.button('common.cancel').click()
  await quoted.waitFor({ state: 'detached' })
  await rest(page)

  await watchMiddle(page)
  await finger.down(await middleOf(sara.bubble(NEWEST)))
  const bar = page.getByTestId('reaction-bar')
  const fire = bar.getByRole('button', { name: '🔥' })
  await fire.click({ trial: true })
  await finger.move(await middleOf(fire), 12)
  await slowMotionDown(page)
  await finger.up()
  await bar.waitFor({ state: 'detached' })
  await page.getByRole('checkbox', { name: '🔥' }).waitFor()
  await rest(page)
  const places = new Set((await watchedPlaces(page)).map(Math.round))
  assert.ok(places.size > 4, `a first reaction moved the other messages in ${places.size - 1} steps`)

  const again = await middleOf(sara.bubble(NEWEST))
  await finger.doubleTap(again)
  await page.getByRole('checkbox', { name: '❤' }).waitFor()
}

/** An album stands at its first picture, whose own message does not change with the others. */
async function albumsMoveOthersGently(context: TestContext): Promise<void> {
  const sara = await openLongChat(context)
  const { page } = sara
  // What comes while a list opens belongs to the opening, and stands there at once. The page's own clock tells how
  // long that is: when it is busy, it runs behind.
  await rest(page)
  await page.evaluate(() => new Promise((done) => setTimeout(done, 1000)))
  await slowMotionDown(page)
  for (const at of [1, 2, 3]) {
    await rest(page)
    await watchMiddle(page)
    const fileUrl = `/uploads/sample-${at}.png`
    omidSends(context, sara, { type: 'image', content: '', fileUrl, fileName: `${at}.png`, albumId: 'trip' })
    const pictures = sara.bubble('').last().getByLabel(sara.text('chat.photo'))
    await pictures.nth(at - 1).waitFor()
    await rest(page)
    const places = new Set((await watchedPlaces(page)).map(Math.round))
    assert.ok(places.size > 2, `picture ${at} moved the other messages in ${places.size - 1} steps`)
  }
}

async function drawsOnlyWhatChanges(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  const { page } = sara
  await listenToDraws(page)
  await page.reload()
  await sara.row(FRIEND).click()
  await sara.bubble(NEWEST).waitFor()
  await rest(page)

  await countDraws(page, 'message', 'showAvatar')
  omidWrites(context, sara, 'رسیدی؟')
  await sara.sees('رسیدی؟')
  await rest(page)
  await sara.field.pressSequentially('آره، الان')
  await rest(page)
  const drawn = await drawnWith(page, 'message')
  assert.equal(drawn.length, 1, drawn.join('\n'))
}

/** Without a mouse: one stop for all messages, arrows between them, Enter for the menu. */
async function keysOnBubbles(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  const { page } = sara
  await sara.row(FRIEND).click()
  await sara.bubble(NEWEST).waitFor()
  const focused = () =>
    page.evaluate(() => ({
      role: document.activeElement?.role,
      words: document.activeElement?.ariaLabel ?? '',
    }))
  await sara.write('رسیدم')
  await sara.marked('رسیدم', 'check').waitFor()
  await sara.field.focus()
  for (let step = 0; (await focused()).role !== 'article'; step++) {
    assert.ok(step < 12, 'no key leads to the messages')
    await page.keyboard.press('Shift+Tab')
  }
  assert.match((await focused()).words, /^شما، رسیدم، .*، فرستاده شد$/)
  await page.keyboard.press('ArrowUp')
  assert.ok((await focused()).words.includes(NEWEST))
  await page.keyboard.press('Enter')
  await sara.item('chat.reply').press('Enter')
  await page.getByTestId('composer').getByText(NEWEST).waitFor()
  await page.keyboard.press('Shift+Tab')
  assert.notEqual((await focused()).role, 'article')

  await sara.bubble(NEWEST).locator('xpath=ancestor::*[@role="article"]').focus()
  await page.keyboard.press('Enter')
  await sara.item('chat.select').press('Enter')
  await page.waitForFunction(() => document.activeElement?.ariaChecked === 'true')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Space')
  await page.waitForFunction(() => document.activeElement?.ariaChecked === 'true')
  await page.keyboard.press('Escape')
  await page.waitForFunction(() => document.activeElement?.role === 'article')

  await page.keyboard.press('Enter')
  await sara.item('chat.select').press('Enter')
  await sara.button('chat.clearSelection').focus()
  await page.keyboard.press('Escape')
  await page.waitForFunction(() => document.activeElement?.role === 'article')
}

export const tests: BrowserTest[] = [
  { name: 'the list keeps its place whatever comes', run: keepsItsPlace },
  { name: 'the list stands where it was after another screen', run: standsWhereItWas },
  { name: 'a turned window shows what was read', run: staysInTurnedWindow },
  { name: 'a turned window shows the newest message', run: staysAtTheEndInTurnedWindow },
  { name: 'the way down ends at the newest message', run: comesDownToTheNewest },
  { name: 'a jump shows where a long message begins', run: jumpsToTheBeginning },
  { name: 'the list stays near its end', run: staysNearTheNewest },
  { name: 'the list keeps its place on a slow device', run: staysOnSlowDevice },
  { name: 'bubbles answer fingers', run: fingersOnBubbles },
  { name: 'messages answer to the keyboard alone', run: keysOnBubbles },
  { name: 'an album lets the others glide', run: albumsMoveOthersGently },
  { name: 'only a new message is drawn', run: drawsOnlyWhatChanges },
]
