import assert from 'node:assert/strict'
import type { BrowserTest, TestContext } from './harness'
import { Talker } from './talker'

const GROUP = 'Game night'
const KEYBOARD_HEIGHT = 300

const draft = (talker: Talker) => talker.field.inputValue()

/** Picked people are put in whole, and Enter sends only once nobody is left to pick. */
async function mentions(context: TestContext): Promise<void> {
  const liam = await Talker.signIn(context, 'liam', { lang: 'en' })
  await liam.row(GROUP).click()
  await liam.field.pressSequentially('mail@sa')
  const list = liam.page.getByTestId('mention-list')
  assert.equal(await list.count(), 0)

  await liam.field.fill('Hi @sa')
  await list.getByText('@sara').waitFor()
  await liam.field.press('Enter')
  assert.equal(await draft(liam), 'Hi @sara ')
  await liam.field.pressSequentially('and @')
  await list.getByRole('button', { name: '@here' }).click()
  assert.equal(await draft(liam), 'Hi @sara and @here ')

  await liam.field.pressSequentially('@em')
  await list.waitFor()
  await list.getByRole('button', { name: liam.text('chat.mentionClose') }).click()
  await liam.field.press('Shift+Enter')
  await liam.field.pressSequentially('Seven?')
  await liam.field.press('Enter')
  await liam.bubble('@em\nSeven?').waitFor()
  assert.equal(await draft(liam), '')
}

/** Emoji go in and out whole at the caret, and the next visit offers them first. */
async function emoji(context: TestContext): Promise<void> {
  const liam = await Talker.signIn(context, 'liam', { lang: 'en' })
  const pick = (name: string) =>
    liam.page.getByTestId('emoji-panel').getByRole('button', { name, exact: true }).click()
  await liam.row(GROUP).click()
  await liam.field.fill('ab')
  await liam.field.press('ArrowLeft')
  await liam.button('chat.emoji').click()
  await pick('😀')
  await pick('😃')
  assert.equal(await draft(liam), 'a😀😃b')

  await liam.field.fill('👨\u200d👩\u200d👧👍🏽')
  await liam.button('chat.emojiBackspace').click()
  assert.equal(await draft(liam), '👨\u200d👩\u200d👧')
  await liam.button('chat.emojiBackspace').click()
  assert.equal(await draft(liam), '')

  await liam.field.press('Escape')
  await liam.page.getByTestId('emoji-panel').waitFor({ state: 'detached' })
  await liam.page.reload()
  await liam.button('chat.emoji').click()
  const [, first] = await liam.page.getByTestId('emoji-panel').getByRole('button').all()
  assert.equal(await first?.getAttribute('aria-label'), '😃')
}

/** What was being written waits while another message is edited. */
async function edits(context: TestContext): Promise<void> {
  const liam = await Talker.signIn(context, 'liam', { lang: 'en' })
  await liam.row(GROUP).click()
  await liam.write('I bring the dice')
  await liam.marked('I bring the dice', 'check').waitFor()

  await liam.field.fill('see you')
  await liam.choose('I bring the dice', 'common.edit')
  await liam.says('chat.editMessage').waitFor()
  assert.equal(await draft(liam), 'I bring the dice')
  await liam.button('common.cancel').click()
  assert.equal(await draft(liam), 'see you')

  await liam.choose('I bring the dice', 'common.edit')
  await liam.field.fill('I bring the cards')
  await liam.button('chat.saveEdit').click()
  await liam.bubble('I bring the cards').waitFor()
  assert.equal(await draft(liam), 'see you')
  await liam.says('chat.editMessage').waitFor({ state: 'detached' })
}

/** Covers the window as an iPhone's keyboard does: a little after a field got the focus, with the page moved up. */
const FAKE_KEYBOARD = `
  let covered = 0
  let moved = 0
  globalThis.scrollTo = () => (moved = 0)
  const viewport = new EventTarget()
  Object.defineProperties(viewport, {
    scale: { value: 1 },
    offsetTop: { get: () => moved },
    width: { get: () => innerWidth },
    height: { get: () => innerHeight - covered },
  })
  Object.defineProperty(window, 'visualViewport', { value: viewport })
  const follow = () => setTimeout(() => {
    covered = moved = document.activeElement?.matches('textarea') ? ${KEYBOARD_HEIGHT} : 0
    viewport.dispatchEvent(new Event('resize'))
  }, 100)
  addEventListener('focusin', follow)
  addEventListener('focusout', follow)
`

/** Notes every height that the text field is painted at. */
const WATCH_FIELD = `
  globalThis.places = new Set()
  const painted = new MessageChannel()
  const next = () => requestAnimationFrame(() => painted.port2.postMessage(0))
  painted.port1.onmessage = () => {
    places.add(Math.round(document.querySelector('[data-testid=composer] textarea').getBoundingClientRect().top))
    next()
  }
  next()
`

async function takesTurns(context: TestContext): Promise<void> {
  const liam = await Talker.signIn(context, 'liam', { lang: 'en', touch: true })
  const { page } = liam
  await page.addInitScript(FAKE_KEYBOARD)
  await page.reload()
  await liam.row(GROUP).click()
  await liam.field.tap()
  await page.waitForFunction((height) => {
    const box = document.querySelector('[data-testid=composer]')?.getBoundingClientRect()
    return box && box.bottom <= innerHeight - height && visualViewport?.offsetTop === 0
  }, KEYBOARD_HEIGHT)

  await liam.field.press('Enter')
  await liam.field.pressSequentially('Seven?')
  assert.equal(await draft(liam), '\nSeven?')

  await page.evaluate(WATCH_FIELD)
  await liam.button('chat.emoji').tap()
  await page.getByTestId('emoji-panel').getByRole('button', { name: '😀', exact: true }).tap()
  await liam.button('chat.emojiKeyboard').tap()
  await page.getByTestId('emoji-panel').waitFor({ state: 'detached' })
  assert.equal(await draft(liam), '\nSeven?😀')
  const places = await page.evaluate<number[]>('[...places]')
  assert.equal(places.length, 1, `the text field stood at ${places.join(', ')}`)
}

/** A reply takes the focus to the message, and the arrows walk the menu. */
async function keys(context: TestContext): Promise<void> {
  const liam = await Talker.signIn(context, 'liam', { lang: 'en' })
  const { keyboard } = liam.page
  await liam.row(GROUP).press('Enter')
  await liam.bubble('Friday is on').waitFor()
  await liam.field.focus()
  await keyboard.type('Who is in?')
  await keyboard.press('Enter')
  await liam.marked('Who is in?', 'check').waitFor()

  await liam.bubble('Who is in?').click({ button: 'right' })
  await liam.item('chat.reply').waitFor()
  await keyboard.press('ArrowDown')
  await keyboard.press('Enter')
  await keyboard.type('I am')
  await keyboard.press('Enter')
  await liam.bubble('Who is in?').filter({ hasText: 'I am' }).waitFor()

  // What a key has opened hears the next one, and what it takes away leaves the focus in the text.
  const menus = liam.page.getByRole('menu')
  await menus.waitFor({ state: 'detached' })
  await liam.page.getByRole('article').last().press('Enter')
  await liam.item('chat.reply').waitFor()
  await keyboard.press('Enter')
  assert.equal(await menus.count(), 1)
  await liam.item('chat.reply').press('Enter')
  await liam.button('common.cancel').press('Enter')
  await keyboard.type('Good')
  await liam.button('chat.attach').click()
  const panel = liam.page.getByTestId('attach-panel')
  await panel.waitFor()
  await keyboard.press('Escape')
  await panel.waitFor({ state: 'detached' })
  await keyboard.type(' then')
  await keyboard.press('Enter')
  await liam.bubble('Good then').waitFor()
}

export const tests: BrowserTest[] = [
  { name: 'an @ brings the people of the group', run: mentions },
  { name: 'emoji go in and out whole and are remembered', run: emoji },
  { name: 'an edit gives back what was being written', run: edits },
  { name: 'the keyboard and the emoji take turns in one place', run: takesTurns },
  { name: 'a chat can be held with the keys alone', run: keys },
]
