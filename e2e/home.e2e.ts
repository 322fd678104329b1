import assert from 'node:assert/strict'
import type { Locator } from 'playwright-core'
import type { Conversation } from '../src/core/protocol'
import { countDraws, drawnWith, listenToDraws } from './drawCounter'
import { Finger } from './fingers'
import type { BrowserTest, TestContext } from './harness'
import { Talker } from './talker'

const DAY_MS = 86_400_000
const PINNED = 'کوه\u200cنوردی'

/** What a friend of Sara's does from a phone that nobody sees. */
async function friendOfSara({ service, serviceUrl }: TestContext, user: string) {
  const { token } = service.control.signIn({ user })
  const answer = await fetch(`${serviceUrl}/api/chats`, { headers: { Authorization: `Bearer ${token}` } })
  const chats = (await answer.json()) as Conversation[]
  const conversationId = chats.find(({ otherUser }) => otherUser?.username === 'sara')?.id
  assert.ok(conversationId, `${user} has no chat with Sara`)
  return {
    types: () => service.control.act({ user, event: 'typing:start', payload: { conversationId } }),
    writes: (content: string) =>
      service.control.act({
        user,
        event: 'message:send',
        payload: { conversationId, type: 'text', content },
      }),
    deletesTheChat: () =>
      service.control.send({ user: 'sara', event: 'conversation:deleted', payload: { conversationId } }),
  }
}

/** Waits until one row rests right below another. */
async function standsBelow(upper: Locator, lower: Locator): Promise<void> {
  const rows = await Promise.all([upper.elementHandle(), lower.elementHandle()])
  await lower.page().waitForFunction(([above, below]) => {
    const gap = below!.getBoundingClientRect().top - above!.getBoundingClientRect().bottom
    return Math.abs(gap) < 1
  }, rows)
}

async function showsWhatComes(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  await listenToDraws(sara.page)
  await sara.page.reload()
  const row = sara.row('رضا نوری')
  await row.waitFor()
  const reza = await friendOfSara(context, 'reza')

  reza.types()
  await row.getByText(sara.text('chat.typing')).waitFor()
  await countDraws(sara.page, 'conv', 'typing')
  reza.writes('فردا میای؟')
  await row.getByText('فردا میای؟').waitFor()
  await row.getByText('۱', { exact: true }).waitFor()
  await standsBelow(sara.row(PINNED), row)
  const drawn = await drawnWith(sara.page, 'conv')
  assert.deepEqual(
    drawn.map((conv) => (JSON.parse(conv) as Conversation).name),
    ['رضا نوری'],
    'one message draws one row, once',
  )

  reza.writes('👍🏽')
  await row.getByText('👍🏽', { exact: true }).waitFor()
}

async function findsAndBegins(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.find('liam')
  await sara.button('common.back').click()
  await sara.searchField.waitFor()
  assert.equal(await sara.row('Liam').count(), 0, 'a chat in which nobody has written is not listed')

  await sara.find('liam')
  await sara.write('Hello Liam')
  await sara.bubble('Hello Liam').waitFor()
  await sara.button('common.back').click()
  await standsBelow(sara.row(PINNED), sara.row('Hello Liam'))

  await sara.searchField.fill(' HELLO ')
  await sara.says('chat.noResults').waitFor()
  await sara.searchField.fill(' LIAM ')
  await sara.row('Liam').waitFor()
  await sara.page.keyboard.press('Escape')
  await sara.row(PINNED).waitFor()

  // A chat that is long in beginning does not open over what the user has gone on to.
  const { control } = context.service
  control.addFault({ on: 'POST /chats/private', what: 'hold', times: 1 })
  await sara.searchField.fill('behrad')
  await sara.page.getByTestId('found-user').getByText('@behrad').click()
  await sara.page.getByTestId('found-user').getByRole('progressbar').waitFor()
  await sara.page.getByRole('tab', { name: sara.text('nav.me') }).click()
  await sara.button('me.settings').first().waitFor()
  control.releaseHeld()
  await sara.page.getByTestId('found-user').getByRole('progressbar').waitFor({ state: 'detached' })
  await sara.page.waitForTimeout(500)
  assert.equal(await sara.title.count(), 0)
}

async function hold(finger: Finger, row: Locator): Promise<void> {
  const menu = row.page().getByRole('menu')
  await menu.waitFor({ state: 'detached' })
  // Waits until nothing lies over the row any more.
  await row.click({ trial: true })
  const box = await row.boundingBox()
  assert.ok(box)
  await finger.down({ x: box.x + 200, y: box.y + 30 })
  await menu.waitFor()
  await finger.up()
}

async function changesAChat(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en', touch: true })
  const finger = await Finger.on(sara.page)
  const row = sara.row('Emma')
  const name = '\u2068Emma Clarke\u2069'
  const muted = row.getByRole('img', { name: sara.text('chats.muted') })

  await hold(finger, row)
  await sara.item('chats.muteName', { name }).click()
  await sara.item('chats.mute1h').click()
  await muted.waitFor()
  await hold(finger, row)
  await sara.item('chats.unmuteName', { name }).click()
  await muted.waitFor({ state: 'detached' })

  await hold(finger, row)
  await sara.item('chats.clearHistory').click()
  await sara.button('chats.clearConfirm').click()
  await row.getByText(sara.text('chats.startConversation')).waitFor()
  // Without a message it moves to the end, and another chat into its place.
  await sara.page.getByTestId('chat-row').last().filter({ hasText: 'Emma' }).waitFor()

  await hold(finger, row)
  await sara.item('chats.deleteChat').click()
  await sara.button('common.delete').click()
  await row.waitFor({ state: 'detached' })
}

/** The next chat has moved under the finger by the time it lifts. */
async function opensNoOther(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { touch: true })
  const finger = await Finger.on(sara.page)
  const mina = await friendOfSara(context, 'mina')
  const row = sara.row('مینا')
  const box = await row.boundingBox()
  assert.ok(box)
  await finger.down({ x: box.x + 200, y: box.y + 30 })
  mina.deletesTheChat()
  await row.waitFor({ state: 'detached' })
  await finger.up()
  await sara.page.waitForTimeout(500)
  assert.equal(await sara.title.count(), 0)
}

async function losesTheConnection(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  const mina = await friendOfSara(context, 'mina')
  const { control } = context.service
  control.refuseHandshakes({ times: 1000, message: 'closed' })
  control.cutSockets({ user: 'sara' })
  control.addFault({ on: 'GET /users/search', what: 'answer', status: 500, body: {}, times: 1 })
  await sara.page.getByPlaceholder(sara.text('status.connecting')).fill('liam')
  await sara.says('channel.searchFailed').waitFor()
  mina.writes('کجایی؟')
  control.refuseHandshakes({ times: 0, message: '' })
  await sara.page.getByTestId('found-user').getByText('@liam').waitFor()
  await sara.searchField.fill('')
  await standsBelow(sara.row(PINNED), sara.row('کجایی؟'))
}

async function opensOnce(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  for (const control of [sara.row('Emma'), sara.page.getByRole('tab', { name: sara.text('nav.me') })]) {
    await control.dblclick()
    // The next screen is there at once, with other buttons at the same place.
    await sara.page.emulateMedia({ reducedMotion: 'reduce' })
    await sara.button('common.back').dblclick()
    await sara.searchField.waitFor()
    await sara.button('common.back').waitFor({ state: 'detached' })
    await sara.page.emulateMedia({ reducedMotion: 'no-preference' })
  }
}

const keepsUpWithTheTime = (aheadMs: number) => async (context: TestContext) => {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.page.clock.install({ time: Date.now() + aheadMs })
  await sara.page.reload()
  const row = sara.row('Emma')
  const emma = await friendOfSara(context, 'emma')
  emma.writes('See you')
  await row.getByText(sara.text('date.now'), { exact: true }).waitFor()
  await row.click({ button: 'right' })
  await sara.item('chats.muteName', { name: '\u2068Emma Clarke\u2069' }).click()
  await sara.item('chats.mute15m').click()
  const muted = row.getByRole('img', { name: sara.text('chats.muted') })
  await muted.waitFor()

  await sara.page.clock.fastForward('16:00')
  await row.getByText(sara.text('date.minAgo', { n: '16' })).waitFor()
  await muted.waitFor({ state: 'detached' })
}

async function readsRightTheNextDay(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const { clock } = sara.page
  await clock.install()
  await sara.page.reload()
  const emma = await friendOfSara(context, 'emma')
  await sara.row('Emma').click()
  const lastSeen = (when: string) => sara.page.getByText(sara.text('chat.lastSeen', { when }))
  await lastSeen('').waitFor()
  emma.writes('See you')
  await sara.says('date.today').waitFor()

  // What the chat still loads may draw the first change, but not the second.
  const label = { 1: 'date.today', 2: 'date.yesterday' } as const
  for (const day of [1, 2] as const) {
    await clock.setSystemTime(Date.now() + day * DAY_MS)
    // Much longer, and the connection would time out: a new one brings everything anew.
    await clock.fastForward('00:16')
    await sara.says(label[day]).waitFor({ state: 'detached' })
  }
  await clock.fastForward('01:00')
  await lastSeen(sara.text('date.lsDay', { n: '2' })).waitFor()
}

/** How far a tap throws each icon of the bottom bar from where it was, before any of them glides. */
const hopsOnTap = (tab: Locator): Promise<number[]> =>
  tab.evaluate(async (tab: HTMLElement) => {
    const bar = tab.closest('[role=tablist]')!
    const icons = [...bar.querySelectorAll('[role=tab]:has(svg, img)')].map((one) =>
      one.querySelector('svg, img')!,
    )
    const before = icons.map((icon) => icon.getBoundingClientRect().left)
    tab.click()
    await Promise.resolve()
    if (tab.ariaSelected !== 'true') throw new Error('the change is not drawn yet')
    return icons.map((icon, i) => Math.abs(icon.getBoundingClientRect().left - before[i]!))
  })

async function glidesBetweenTabs(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  for (const key of ['nav.channels', 'nav.dms'] as const) {
    const tab = sara.page.getByRole('tab', { name: sara.text(key) })
    // Waits until the screen itself has come to rest.
    await tab.click({ trial: true })
    const hops = await hopsOnTap(tab)
    assert.equal(hops.length, 4)
    assert.ok(Math.max(...hops) < 2, `icons hop by ${hops.join(', ')} px`)
  }
}

async function showsWhatOpens(context: TestContext): Promise<void> {
  const liam = await Talker.signIn(context, 'liam', { lang: 'en', height: 420 })
  await liam.page.getByRole('tab', { name: liam.text('nav.channels') }).click()
  await liam.page.getByTestId('server-row').last().click()
  const enter = await liam.button('srv.enterServer').elementHandle()
  await liam.page.waitForFunction((button) => {
    const { left, top, height } = button!.getBoundingClientRect()
    return button!.contains(document.elementFromPoint(left + 5, top + height - 5))
  }, enter)
}

/** The lowest chat in sight goes up to the top; the list stays where its user has scrolled it. */
async function staysWhereItIs(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { height: 396 })
  const first = sara.page.getByTestId('chat-row').first()
  const place = () => first.evaluate((row) => Math.round(row.getBoundingClientRect().top))
  await first.hover()
  const top = await place()
  await sara.page.mouse.wheel(0, 150)
  while ((await place()) > top - 150) await sara.page.waitForTimeout(50)

  const reza = await friendOfSara(context, 'reza')
  reza.writes('فردا میای؟')
  await standsBelow(sara.row(PINNED), sara.row('فردا میای؟'))
  await sara.page.waitForTimeout(300)
  assert.equal(await place(), top - 150)
}

/** What the letters leave of a scrolled list is shorter, and the browser scrolls back. */
async function typesOn(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en', height: 396 })
  const emma = sara.row('Emma')
  const place = () => emma.evaluate((row) => Math.round(row.getBoundingClientRect().top))
  const top = await place()
  await emma.hover()
  await sara.page.mouse.wheel(0, 8)
  while ((await place()) > top - 8) await sara.page.waitForTimeout(50)

  await sara.searchField.click()
  await sara.page.keyboard.type('emma', { delay: 50 })
  assert.equal(await sara.searchField.inputValue(), 'emma')

  // People are found later, and do not push away the chat that is about to be touched.
  const found = await place()
  await sara.page.getByTestId('found-user').waitFor()
  assert.equal(await place(), found)
}

async function cutsAtTheEnd(context: TestContext): Promise<void> {
  const displayName = 'Emmanuelle Clarke-Worthington'
  context.service.control.setUser({ user: 'emma', fields: { displayName } })
  const sara = await Talker.signIn(context, 'sara', { width: 360 })
  await sara.row('Emma').click({ button: 'right' })
  const label = sara.page.getByRole('menuitem').first().getByText('Emma')
  await label.waitFor()
  const [start, box] = await label.evaluate((element) => {
    const words = element.firstChild!
    const first = words.textContent!.indexOf('Emma')
    const range = document.createRange()
    range.setStart(words, first)
    range.setEnd(words, first + 1)
    return [range.getBoundingClientRect().left, element.getBoundingClientRect().left]
  })
  assert.ok(start >= box - 1, `the name begins ${box - start} px outside its line`)
}

export const tests: BrowserTest[] = [
  { name: 'a message moves its chat up and draws no other row', run: showsWhatComes },
  { name: 'a search finds people to write to, and chats', run: findsAndBegins },
  { name: 'a long press mutes, clears and deletes a chat', run: changesAChat },
  { name: 'a chat that is deleted under the finger opens no other', run: opensNoOther },
  { name: 'the time of a message and the end of a mute come by themselves', run: keepsUpWithTheTime(0) },
  { name: 'a clock that is an hour fast changes nothing', run: keepsUpWithTheTime(3_600_000) },
  { name: 'a clock that is an hour slow changes nothing', run: keepsUpWithTheTime(-3_600_000) },
  { name: 'a chat that was left open reads right the next day', run: readsRightTheNextDay },
  { name: 'the list tells of a lost connection, and catches up', run: losesTheConnection },
  { name: 'a double tap opens or leaves one screen', run: opensOnce },
  { name: 'nothing hops when the tab changes', run: glidesBetweenTabs },
  { name: 'a server at the lower end of the list opens into sight', run: showsWhatOpens },
  { name: 'the list of chats stays where it is when one of them goes up', run: staysWhereItIs },
  { name: 'a search in a scrolled list is typed to its end', run: typesOn },
  { name: 'a long Latin name in a Persian line keeps its beginning', run: cutsAtTheEnd },
]
