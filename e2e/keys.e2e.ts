import assert from 'node:assert/strict'
import type { BrowserTest, TestContext } from './harness'
import { Talker } from './talker'
import { Visitor } from './visitor'

/** What has the focus, by what it says. */
const focused = ({ page }: Talker) =>
  page.evaluate(() => {
    const { activeElement } = document
    return activeElement === document.body ? null : (activeElement?.ariaLabel ?? activeElement?.textContent)
  })

/** Its text field takes the focus a moment later, and would take a key that is pressed before. */
async function openEmma(sara: Talker): Promise<void> {
  await sara.row('Emma').press('Enter')
  await sara.page.waitForFunction(() => document.activeElement?.matches('textarea'))
}

/** The browser leaves the focus nowhere when what has it goes or rests. */
async function keepsItsPlace(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const { page } = sara
  await sara.button('friends.title').press('Enter')
  const pending = page.getByRole('tab', { name: sara.text('friends.pending') })
  await pending.press('Enter')
  await sara.button('friends.accept').press('Enter')
  await sara.button('friends.accept').waitFor({ state: 'detached' })
  await page.waitForTimeout(100)
  assert.equal(await focused(sara), await pending.textContent())

  await page.goto(`${context.baseUrl}/report`)
  await sara.button('report.send').press('Enter')
  await sara.says('report.tooShort').waitFor()
  await page.waitForTimeout(100)
  assert.equal(await focused(sara), sara.text('report.send'))

  await page.goto(context.baseUrl)
  await openEmma(sara)
  await sara.button('chat.searchMessages').press('Enter')
  await page.getByPlaceholder(sara.text('chat.searchHere')).waitFor()
  await page.keyboard.press('Escape')
  await page.waitForTimeout(100)
  assert.equal(await focused(sara), sara.text('chat.searchMessages'))
}

/** Whoever opens a chat or begins a group on real keys goes on typing. */
async function writesAtOnce(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  await sara.button('chats.newGroup').click()
  await sara.page.getByPlaceholder(sara.text('group.namePh')).waitFor()
  await sara.page.waitForTimeout(500)
  await sara.page.keyboard.type('Night hikers')
  assert.equal(await sara.page.getByPlaceholder(sara.text('group.namePh')).inputValue(), 'Night hikers')
  await sara.button('common.back').click()

  await openEmma(sara)
  await sara.page.keyboard.type('Good morning')
  await sara.page.keyboard.press('Enter')
  await sara.bubble('Good morning').waitFor()
}

/** A mouse leaves the focus on what it has pressed last, here on the button that calls. */
async function writesOn(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  const { keyboard } = sara.page
  await sara.row('Emma').click()
  await sara.button('call.start').click()
  await sara.button('call.backToChat').click()
  await sara.title.waitFor()
  await sara.page.waitForTimeout(500)
  await keyboard.type('Pick up')
  await keyboard.press('Enter')
  await sara.bubble('Pick up').click({ button: 'right' })
  await sara.item('common.copy').waitFor()
  await keyboard.type('no')
  await keyboard.press('Escape')
  await sara.item('common.copy').waitFor({ state: 'detached' })
  await keyboard.type('or call back')
  assert.equal(await sara.field.inputValue(), 'or call back')

  await sara.choose('Pick up', 'chat.forward')
  const search = sara.page.getByPlaceholder(sara.text('chats.searchPh')).last()
  await search.waitFor()
  await sara.page.waitForTimeout(500)
  await keyboard.type('Game')
  await sara.page.getByRole('checkbox', { name: 'Game night' }).click()
  await keyboard.type('Emma')
  await sara.page.getByRole('checkbox', { name: 'Emma' }).click()
  assert.equal(await search.inputValue(), 'Emma')
}

/** The microphone lies under the button that sends. */
async function speaksByKeys(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  await openEmma(sara)
  await sara.button('chat.voice').press('Enter')
  await sara.button('chat.sendVoice').waitFor()
  const passed: unknown[] = []
  while (passed.at(-1) !== sara.text('chat.sendVoice')) {
    await sara.page.keyboard.press('Tab')
    passed.push(await focused(sara))
  }
  assert.deepEqual(passed, [sara.text('chat.cancelRecording'), sara.text('chat.sendVoice')])
}

async function pressesOnce(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  await sara.button('call.mute').focus()
  for (let count = 0; count < 4; count += 1) await sara.page.keyboard.down('Enter')
  await sara.page.keyboard.up('Enter')
  await sara.page.waitForTimeout(200)
  assert.equal(await focused(sara), sara.text('call.unmute'))
}

/** Ten wrong passwords lock an account. */
async function triesOnce(context: TestContext): Promise<void> {
  const visitor = await Visitor.come(context)
  await visitor.field('auth.identifier').fill('sara')
  await visitor.field('login.password').fill('wrong')
  for (let count = 0; count < 8; count += 1) {
    await visitor.page.keyboard.down('Enter')
    await visitor.page.waitForTimeout(100)
  }
  await visitor.page.keyboard.up('Enter')
  await visitor.sees('auth.err.badLogin')
  assert.equal(context.service.control.log({ name: 'POST /auth/login' }).length, 1)
}

/** Over a video the buttons leave after a while, and no key would reach them. */
async function hangsUp(context: TestContext): Promise<void> {
  const [sara, omid, emma] = await Promise.all([
    Talker.signIn(context, 'sara', { lang: 'en' }),
    Talker.signIn(context, 'omid', { lang: 'en' }),
    Talker.signIn(context, 'emma', { lang: 'en' }),
  ])
  await omid.row('سارا').first().click()
  await omid.button('chat.videoCall').click()
  await sara.button('call.accept').press('Enter')
  await sara.button('call.hangup').waitFor()
  await sara.page.waitForTimeout(5000)
  for (let step = 0; (await focused(sara)) !== sara.text('call.hangup'); step += 1) {
    assert.ok(step < 14, 'no key leads to the end of the call')
    await sara.page.keyboard.press('Tab')
  }

  await emma.row('سارا').first().click()
  await emma.button('call.start').click()
  await sara.button('call.declineCall').press('Enter')
  await sara.button('call.declineCall').waitFor({ state: 'detached' })
  await sara.page.waitForTimeout(100)
  assert.equal(await focused(sara), sara.text('call.hangup'))
  await sara.page.keyboard.press('Enter')
  await sara.searchField.waitFor()
}

const toMessages = async ({ page, field }: Talker) => {
  await field.press('Shift+Tab')
  for (let step = 0; step < 2; step += 1) await page.keyboard.press('Shift+Tab')
}

/** The message that had the focus before is no place to go on from. */
async function goesOnFromWhatItSees(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const { keyboard } = sara.page
  await sara.row('امید').first().click()
  await sara.bubble('پنجشنبه ۷ صبح').waitFor()
  await toMessages(sara)
  await keyboard.press('ArrowUp')
  const before = await focused(sara)
  await keyboard.press('PageUp')
  await sara.page.waitForTimeout(700)
  await keyboard.press('ArrowUp')
  const [seen] = await sara.page.getByRole('article', { name: (await focused(sara)) ?? '' }).all()
  const { y = 0 } = (await seen?.boundingBox()) ?? {}
  assert.ok(y > 500 && y < 800, `after a page up the focus is at ${y}`)
  assert.notEqual(await focused(sara), before)

  await sara.write('See you there')
  await sara.marked('See you there', 'check').waitFor()
  await sara.button('chat.scrollToBottom').waitFor({ state: 'detached' })
  await toMessages(sara)
  assert.match((await focused(sara)) ?? '', /See you there/)
}

async function goesOnFromWhatWasFound(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const { page } = sara
  await openEmma(sara)
  await sara.button('chat.searchMessages').press('Enter')
  await page.getByPlaceholder(sara.text('chat.searchHere')).fill('see you')
  await page.getByTestId('search-hit').press('Enter')
  await page.waitForTimeout(700)
  assert.match((await focused(sara)) ?? '', /How do you say/)
}

async function setsASlider(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  await sara.page.goto(`${context.baseUrl}/settings-voice`)
  const slider = sara.page.getByRole('slider')
  for (const [key, end] of [
    ['End', 'max'],
    ['Home', 'min'],
  ] as const) {
    await slider.press(key)
    const wanted = await slider.getAttribute(`aria-value${end}`)
    assert.equal(await slider.getAttribute('aria-valuenow'), wanted)
  }
}

/** The screen with the chats still slides in while the focus looks for its place there. */
async function deletesAChat(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en', width: 1280, height: 800 })
  const { page } = sara
  const next = await page.getByTestId('chat-row').nth(4).textContent()
  await openEmma(sara)
  await sara.button('chat.more').press('Enter')
  await sara.item('chats.deleteChat').press('Enter')
  await sara.button('common.delete').press('Enter')
  await sara.row('Emma').waitFor({ state: 'detached' })
  await page.waitForTimeout(500)
  assert.equal(await focused(sara), next)
}

export const tests: BrowserTest[] = [
  { name: 'the focus stays near what a press takes away', run: keepsItsPlace },
  { name: 'a chat and a new group can be written in at once', run: writesAtOnce },
  { name: 'what is typed after a press in a chat is written', run: writesOn },
  { name: 'no key leads to a button that is out of sight', run: speaksByKeys },
  { name: 'a key that is held presses once', run: pressesOnce },
  { name: 'a key that is held sends a password once', run: triesOnce },
  { name: 'keys alone end a video call', run: hangsUp },
  { name: 'the arrow keys go on from the messages in sight', run: goesOnFromWhatItSees },
  { name: 'a message that was found has the focus', run: goesOnFromWhatWasFound },
  { name: 'Home and End take a slider to its ends', run: setsASlider },
  { name: 'the next chat has the focus when one was deleted', run: deletesAChat },
]
