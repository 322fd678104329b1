import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { blankPng } from '../service/seed/png'
import { TestDevice } from '../service/testDevice'
import type { Conversation } from '../src/core/protocol'
import type { TextKey } from '../src/i18n/textTables'
import { Caller } from './caller'
import { Finger } from './fingers'
import { type BrowserTest, inBoth, type TestContext } from './harness'
import { Talker } from './talker'

const omidCalls = (context: TestContext) => Caller.withPhone(context, 'omid', 2000)
const saraIsCalled = (context: TestContext) =>
  Caller.withPhone(context, 'sara', 2600, { lang: 'en', width: 360, height: 720, touch: true })

const ringScreen = ({ page }: Talker) => page.getByTestId('ring-screen')
const isInCall = (talker: Talker) => talker.button('call.minimize').waitFor()
const hasLeftCall = (talker: Talker) => talker.button('call.minimize').waitFor({ state: 'detached' })

/** Opens the chat and calls from its header. */
async function call({ talker }: Caller, chat: string): Promise<void> {
  await talker.row(chat).first().click()
  await talker.button('call.start').click()
}

async function talk(context: TestContext): Promise<void> {
  const [omid, sara] = await Promise.all([omidCalls(context), saraIsCalled(context)])
  await call(omid, 'سارا')
  await omid.talker.says('call.ringing').waitFor()
  await ringScreen(sara.talker).waitFor()
  // An app that is opened by a notice finds the call ringing already.
  await sara.page.reload()
  await ringScreen(sara.talker).waitFor()
  // Until then the finger would meet the splash.
  await sara.page.getByTestId('boot-splash').waitFor({ state: 'detached' })

  const answer = await sara.talker.button('call.accept').boundingBox()
  assert.ok(answer)
  const from = { x: answer.x + answer.width / 2, y: answer.y + answer.height / 2 }
  const finger = await Finger.on(sara.page)
  const slide = async (distance: number) => {
    await finger.down(from)
    await finger.move({ ...from, y: from.y - distance })
    // At rest it is no throw.
    await sara.page.waitForTimeout(500)
    await finger.up()
  }
  await slide(70)
  await sara.page.waitForTimeout(500)
  assert.ok(await ringScreen(sara.talker).isVisible())
  await slide(74)
  await isInCall(sara.talker)
  await Promise.all([omid.hears(sara), sara.hears(omid)])

  await omid.talker.button('call.mute').click()
  await omid.talker.button('call.unmute').waitFor()
  await sara.hearsNothingOf(omid)
  await omid.talker.button('call.unmute').click()
  await sara.hears(omid)

  await sara.talker.button('call.deafen').click()
  await sara.hearsNothingOf(omid)
  // Who hears nobody is not heard either, and sees it.
  await sara.talker.button('call.unmute').waitFor()
  await omid.hearsNothingOf(sara)
  await sara.talker.button('call.undeafen').click()

  await sara.page.getByRole('button', { name: /^Options for/ }).click()
  await sara.talker.button('call.mute').last().click()
  await sara.hearsNothingOf(omid)
  await omid.hears(sara)
  await sara.talker.button('call.unmutePeer').last().click()
  await sara.hears(omid)
  await sara.page.keyboard.press('Escape')

  for (const way of ['call.minimize', 'call.backToChat'] as const) {
    await omid.talker.button(way).click()
    await omid.talker.button('call.expandCall').click()
  }
  await omid.talker.button('call.hangup').click()
  await Promise.all([hasLeftCall(omid.talker), hasLeftCall(sara.talker)])
  // The chat lies there once, however often the user went to and fro.
  await omid.page.goBack()
  await omid.talker.searchField.waitFor()
  await sara.talker.says('call.ended').waitFor()
}

/** Moves a button up by the mouse, but not far enough. */
async function giveUpSlide({ talker, page }: Caller, button: TextKey): Promise<void> {
  await talker.button(button).hover()
  const box = await talker.button(button).boundingBox()
  assert.ok(box)
  const moveUp = (up: number) => page.mouse.move(box.x + box.width / 2, box.y + box.height / 2 - up)
  // The button may still have been on its way in as the mouse came.
  await moveUp(0)
  await page.mouse.down()
  // Fast enough to be thrown, had the mouse not rested then.
  for (const up of [17, 34, 51, 68]) {
    await moveUp(up)
    await page.waitForTimeout(8)
  }
  await page.waitForTimeout(500)
  await page.mouse.up()
}

async function refuse(context: TestContext): Promise<void> {
  const [omid, sara, emma] = await Promise.all([
    omidCalls(context),
    saraIsCalled(context),
    Caller.withPhone(context, 'emma', 3200, { lang: 'en' }),
  ])
  const learns = async ({ talker }: Caller, key: TextKey) => {
    await talker.says(key).waitFor()
    await hasLeftCall(talker)
  }
  await call(omid, 'سارا')
  await ringScreen(sara.talker).waitFor()
  await giveUpSlide(sara, 'call.decline')
  await call(emma, 'سارا')
  await learns(emma, 'call.userBusy')
  await sara.talker.button('call.decline').press('Enter')
  await learns(omid, 'call.rejected')
  await ringScreen(sara.talker).waitFor({ state: 'detached' })

  await omid.talker.button('call.start').click()
  await ringScreen(sara.talker).waitFor()
  context.service.control.expireRings()
  await learns(omid, 'call.noAnswer')
  await ringScreen(sara.talker).waitFor({ state: 'detached' })
}

async function changeCalls(context: TestContext): Promise<void> {
  const [omid, sara, emma] = await Promise.all([
    omidCalls(context),
    saraIsCalled(context),
    Caller.withPhone(context, 'emma', 3200, { lang: 'en' }),
  ])
  await sara.page.getByRole('tab', { name: sara.talker.text('nav.channels') }).click()
  await sara.talker.button('srv.createOrJoin').click()
  await sara.talker.button('srv.joinByCode').click()
  const code = sara.page.getByLabel(sara.talker.text('srv.inviteCode'), { exact: true })
  await code.fill('HALF')
  await call(omid, 'سارا')
  await sara.talker.button('call.accept').press('Enter')
  await sara.hears(omid)

  // The card must be within reach also while a dialog lies over the call.
  await sara.page.getByRole('button', { name: /^Options for/ }).click()
  await sara.talker.button('poke.action').click()
  await sara.talker.says('poke.hint').waitFor()
  await call(emma, 'سارا')
  await sara.talker.button('call.answerSwitch').click()
  await Promise.all([sara.hears(emma), emma.hears(sara), hasLeftCall(omid.talker)])
  await sara.hearsNothingOf(omid)
  await sara.talker.says('poke.hint').waitFor({ state: 'detached' })

  await sara.talker.button('call.minimize').click()
  assert.equal(await code.inputValue(), 'HALF')
}

async function waitForState(context: TestContext): Promise<void> {
  const [omid, sara] = await Promise.all([omidCalls(context), saraIsCalled(context)])
  await call(omid, 'سارا')
  await ringScreen(sara.talker).waitFor()
  const called = omid.page.getByText('سارا محمدی', { exact: true }).last()
  await omid.talker.says('call.ringing').waitFor()
  const tile = await called.elementHandle()

  context.service.control.addFault({ on: 'call:state', what: 'hold' })
  await sara.talker.button('call.accept').press('Enter')
  for (const { talker } of [omid, sara]) await talker.says('call.connecting').last().waitFor()
  assert.equal(await sara.talker.says('call.connecting').count(), 2)
  context.service.control.liftFaults()
  await omid.talker.says('call.connecting').waitFor({ state: 'detached' })
  // Taken away and put back, it would flicker.
  assert.ok(await tile?.evaluate(({ isConnected }) => isConnected))
}

async function comeLate(context: TestContext): Promise<void> {
  const [omid, sara] = await Promise.all([omidCalls(context), saraIsCalled(context)])
  await call(omid, 'Game night')
  await sara.talker.button('call.decline').click()
  await sara.talker.row('Game night').click()
  await sara.talker.button('call.join').click()
  await Promise.all([omid.hears(sara), sara.hears(omid)])
}

async function ringOverPhotos(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const [omid, sara] = await Promise.all([
    omidCalls(context),
    Caller.withPhone(context, 'sara', 2600, { lang, touch: true }),
  ])
  const { talker, page } = sara
  await talker.row('Emma Clarke').click()
  await talker.button('chat.attach').click()
  const [dialog] = await Promise.all([
    page.waitForEvent('filechooser'),
    talker.button('gallery.pickMore').click(),
  ])
  await dialog.setFiles({ name: 'one.png', mimeType: 'image/png', buffer: blankPng(320, 240) })
  const caption = page.getByPlaceholder(talker.text('gallery.caption'))
  await caption.fill('Look at this')

  await call(omid, 'سارا')
  // A click that reached the caption below would fail here.
  await talker.button('call.decline').click({ trial: true })
  await omid.talker.button('call.hangup').click()
  await ringScreen(talker).waitFor({ state: 'detached' })
  assert.equal(await caption.inputValue(), 'Look at this')

  await omid.talker.button('call.start').click()
  await talker.button('call.decline').press('Enter')
  await ringScreen(talker).waitFor({ state: 'detached' })

  await omid.talker.button('call.start').click()
  await talker.button('call.accept').press('Enter')
  await talker.button('call.mute').click()
  await omid.talker.button('call.hangup').click()
  await hasLeftCall(talker)
  await talker.button('gallery.send').click()
  await talker.bubble('Look at this').getByLabel(talker.text('chat.photo')).waitFor()
}

async function nudge(context: TestContext): Promise<void> {
  const [omid, sara] = await Promise.all([omidCalls(context), saraIsCalled(context)])
  await call(omid, 'سارا')
  await sara.talker.button('call.accept').press('Enter')
  await sara.hears(omid)

  const poke = async (words: string) => {
    await sara.page.getByRole('button', { name: /^Options for/ }).click()
    await sara.talker.button('poke.action').click()
    const field = sara.page.getByPlaceholder(sara.talker.text('poke.placeholder'))
    await field.fill(words)
    await field.press('Enter')
  }
  await omid.talker.button('call.minimize').click()
  await omid.talker.field.click()
  await poke('Are you there?')
  const card = omid.page.getByRole('alert').filter({ hasText: 'Are you there?' })
  await card.getByRole('button', { name: omid.talker.text('poke.back') }).click()
  await sara.talker.says('poke.noText').waitFor()
  await card.waitFor({ state: 'detached' })
  // Who was writing goes on.
  await omid.page.keyboard.type('Yes')
  assert.equal(await omid.talker.field.inputValue(), 'Yes')
  await omid.talker.button('call.expandCall').click()

  await poke('Still there?')
  // What tells that it went must not cover who has poked.
  await sara.page.waitForFunction(() => {
    const alerts = [...document.querySelectorAll('[role=alert]')]
    const boxOf = (words: string) =>
      alerts.find(({ textContent }) => textContent.includes(words))?.getBoundingClientRect()
    const [toast, card] = [boxOf('You poked'), boxOf('poked you')]
    return toast && card && toast.bottom <= card.top
  })

  await omid.talker.button('call.hangup').click()
  await hasLeftCall(sara.talker)
  await sara.talker.button('poke.back').waitFor({ state: 'detached' })
  await sara.talker.button('poke.dismiss').click()
  await sara.talker.says('poke.noText').waitFor({ state: 'detached' })
}

type Ringing = typeof globalThis & { notes: number }

function countNotes(): void {
  const start = OscillatorNode.prototype.start
  Object.assign(globalThis, { notes: 0 })
  OscillatorNode.prototype.start = function (this: OscillatorNode, when) {
    ;(globalThis as Ringing).notes += 1
    start.call(this, when)
  }
}

const notesOf = (page: Page) => page.evaluate(() => (globalThis as Ringing).notes)

/** The window that sounds first. */
const loudOf = (windows: Page[]) =>
  Promise.any(
    windows.map(async (page) => {
      await page.waitForFunction(() => (globalThis as Ringing).notes > 0)
      return page
    }),
  )

async function ringInTwoWindows(context: TestContext): Promise<void> {
  const omid = new TestDevice(context.service, 'omid')
  await omid.connect()
  const chats = (await omid.rest<Conversation[]>('GET /chats')).body
  const conversationId = chats.find(({ name }) => name === 'سارا محمدی')?.id
  const call = () =>
    omid.emit('call:initiate', { conversationId, callType: 'audio', seat: 'a'.repeat(22), lk: 0 })

  const sara = await Talker.signIn(context, 'sara')
  const browser = sara.page.context()
  await browser.addInitScript(countNotes)
  const open = async () => {
    const opened = await browser.newPage()
    await opened.goto(context.baseUrl)
    // A browser's page stays silent before it is touched.
    await opened.getByPlaceholder(sara.text('chats.searchPh')).click()
    return opened
  }
  const windows = [await open(), await open()]
  await sara.page.close()
  const ring = (one: Page) => one.getByTestId('ring-screen')
  const rings = () => Promise.all(windows.map((one) => ring(one).waitFor()))
  const isOver = () => Promise.all(windows.map((one) => ring(one).waitFor({ state: 'detached' })))

  call()
  await rings()
  const loud = await loudOf(windows)
  const quiet = windows.find((one) => one !== loud)
  assert.ok(quiet)
  // Another round of the ringtone.
  await loud.waitForFunction((before) => (globalThis as Ringing).notes > before, await notesOf(loud))
  await loud.getByRole('button', { name: sara.text('call.decline') }).press('Enter')
  await isOver()
  assert.equal(await notesOf(quiet), 0)

  omid.emit('call:end', { conversationId })
  for (const one of windows) await one.evaluate(() => void ((globalThis as Ringing).notes = 0))
  call()
  await rings()
  const closing = await loudOf(windows)
  await closing.close()
  await loudOf(windows.filter((one) => one !== closing))
  omid.close()
}

export const tests: BrowserTest[] = [
  { name: 'a call is placed, slid to answer, muted, made smaller and ended', isLong: true, run: talk },
  { name: 'a call rings in both windows of its user, but sounds in one', run: ringInTwoWindows },
  { name: 'a caller learns of a refusal, a busy line and an unheard ring', run: refuse },
  { name: 'calls are answered over open dialogs, and what was typed in one waits', run: changeCalls },
  { name: 'both stand in a call before the service tells of it', run: waitForState },
  { name: 'a call that goes on is joined from its chat', run: comeLate },
  { name: 'people of a call poke each other', run: nudge },
  ...inBoth('a call rings above chosen photos and leaves them there', ringOverPhotos),
]
