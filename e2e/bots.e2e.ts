import assert from 'node:assert/strict'
import type { Message, MusicBot } from '../src/core/protocol'
import { badCards, PILED_HIGH } from './badCards'
import { countDraws, drawnWith, listenToDraws } from './drawCounter'
import { type BrowserTest, inBoth, type OpenOptions, type TestContext } from './harness'
import { Talker } from './talker'

const CHANNEL = 'english-corner'

/** Somebody in a channel where both bots live. */
async function inChannel(context: TestContext, options: OpenOptions): Promise<Talker> {
  const talker = await Talker.signIn(context, 'emma', options)
  const { page } = talker
  await page.getByRole('tab', { name: talker.text('nav.channels') }).click()
  await page.getByTestId('server-row').filter({ hasText: 'استودیو' }).click()
  await talker.button('srv.enterServer').click()
  await page.getByRole('button', { name: CHANNEL }).click()
  await talker.field.waitFor()
  return talker
}

const draft = (talker: Talker) => talker.field.inputValue()
const palette = (talker: Talker) => talker.page.getByTestId('slash-palette')
const form = (talker: Talker) => talker.page.getByTestId('command-form')
const command = (talker: Talker, name: string) =>
  palette(talker).getByRole('button', { name: `/${name}`, exact: true })

/** A song is found with the keys, plays, and its card hears its buttons. */
async function music(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const emma = await inChannel(context, { lang })
  const { page, field } = emma
  const card = page.getByTestId('bot-card').last()
  await field.pressSequentially('/')
  await command(emma, 'play').waitFor()
  await field.press('ArrowDown')
  await field.press('ArrowUp')
  await field.press('Enter')
  assert.equal(await draft(emma), '/play ')
  await field.press('Enter')
  await page.waitForFunction(() => document.querySelector('textarea')?.value === '/play ')
  await field.pressSequentially('lofi')
  await palette(emma)
    .getByRole('button', { name: /Lofi for Late Trains/ })
    .waitFor()
  await field.press('Tab')
  assert.equal(await draft(emma), '/play Lofi for Late Trains')
  await field.press('Enter')
  await card.getByText('Lofi for Late Trains').waitFor()
  assert.equal(await draft(emma), '')

  await card.getByRole('button', { name: emma.text('music.btn.pause') }).click()
  await card.getByText(emma.text('music.pausedNow')).waitFor()

  await emma.write('/search mira')
  await card.getByRole('button', { name: /Tea Before Dawn/ }).click()
  await card.getByText(emma.text('music.addedToQueue')).waitFor()

  // Only the one who asked hears that nothing was found.
  await emma.write('/play zzz')
  const notes = page.getByTestId('ephemeral-notes')
  await notes.getByText('zzz').waitFor()
  await notes.getByRole('button', { name: emma.text('music.dismiss') }).click()
  await notes.waitFor({ state: 'detached' })

  // Whoever writes needs no pointer to get into a form and out of it.
  await emma.write('/ask')
  await form(emma).waitFor()
  await page.keyboard.type('Open?')
  await page.keyboard.press('Enter')
  await form(emma).waitFor({ state: 'detached' })
  await page.keyboard.type('Thanks')
  assert.equal(await draft(emma), 'Thanks')

  context.service.control.addFault({
    on: 'bot:command',
    what: 'answer',
    body: { error: 'slow_down' },
    times: 1,
  })
  await emma.write('/play paper boats')
  await emma.says('music.err.slow_down').waitFor()
  assert.equal(await draft(emma), '/play paper boats')
}

/** A command with options of every kind: refused, put right, answered; its buttons and menus work. */
async function apps(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const emma = await inChannel(context, { lang, touch: true })
  const { page, field } = emma
  const embed = page.getByTestId('embed').last()
  const input = (name: string) => form(emma).getByRole('textbox', { name, exact: true })
  const pick = async (name: string, choice: string | RegExp) => {
    await form(emma)
      .getByRole('button', { name: new RegExp(`^${name}:`) })
      .tap()
    await page.getByRole('menuitem', { name: choice }).tap()
    await page.getByRole('menu').waitFor({ state: 'detached' })
  }
  const run = () =>
    form(emma)
      .getByRole('button', { name: emma.text('apps.run') })
      .tap()
  const wrong = (key: 'apps.why.missing' | 'apps.why.range', name: string) =>
    form(emma).getByText(emma.text(key, { name })).waitFor()

  await field.fill('/bo')
  await command(emma, 'book').tap()
  assert.equal(await draft(emma), '')
  await run()
  await wrong('apps.why.missing', 'title')
  await input('title').fill('شب شعر 🌧')
  await input('seats').fill('۹')
  await pick('light', /Night/)
  await form(emma)
    .getByRole('radio', { name: emma.text('apps.yes') })
    .tap()
  await pick('guest', /@liam/)
  await pick('room', /english-corner/)
  await pick('team', 'Helpers')
  await run()
  await wrong('apps.why.range', 'seats')
  assert.equal(await input('title').inputValue(), 'شب شعر 🌧')
  await input('seats').fill('۴')
  await run()
  await form(emma).waitFor({ state: 'detached' })
  await embed.getByText('شب شعر 🌧').waitFor()
  await embed.getByText('night').waitFor()

  const name = { fa: 'تأیید', en: 'Confirm' }[lang]
  await page.getByRole('button', { name, exact: true }).tap()
  await embed.getByText({ fa: 'تأیید شد', en: 'Confirmed' }[lang]).waitFor()
  assert.equal(await page.getByRole('button', { name, exact: true }).count(), 0)

  await field.fill('/lunch')
  await emma.page.getByRole('button', { name: emma.text('common.send') }).tap()
  const menu = (words: Record<'fa' | 'en', string>) =>
    page.getByRole('button', { name: words[lang], exact: true })
  // The last: a menu that leaves keeps its rows to the end.
  const item = (words: Record<'fa' | 'en', string>) =>
    page.getByRole('menuitem', { name: words[lang] }).last()
  const soup = { fa: 'آش رشته', en: 'Noodle soup' }
  await menu({ fa: 'غذا', en: 'Dish' }).tap()
  await item(soup).tap()
  await embed.getByText('soup').or(embed.getByText(soup[lang])).first().waitFor()
  await menu(soup).tap()
  await item({ fa: 'پیتزا', en: 'Pizza' }).tap()
  await emma.says('apps.err.bad_values').waitFor()
  // What the bot did not take is not shown as taken.
  await menu(soup).waitFor()

  await menu({ fa: 'همراه غذا', en: 'Extras' }).tap()
  const done = emma.item('apps.done')
  assert.equal(await done.isDisabled(), true)
  await item({ fa: 'چای', en: 'Tea' }).tap()
  await item({ fa: 'نان', en: 'Bread' }).tap()
  await done.tap()
  await embed.getByText(/ \+ /).waitFor()
}

/** Two bots know the same word: the one that was tapped hears it. What was refused waits for its turn. */
async function tapped(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const emma = await inChannel(context, { lang })
  const { page, field } = emma
  const { control } = context.service
  await page.route('**/api/bots/servers/*', async (route) => {
    const { bots } = (await (await route.fetch()).json()) as { bots: MusicBot[] }
    await route.fulfill({ json: { bots: [...bots, { ...bots[0], key: 'second', name: 'Second' }] } })
  })
  await field.fill('/pla')
  await command(emma, 'play').nth(1).click()
  assert.equal(await draft(emma), '/play ')
  control.addFault({ on: 'bot:command', what: 'answer', body: { error: 'slow_down' }, times: 1 })
  control.addFault({ on: 'bot:command', what: 'hold', times: 1 })
  await field.pressSequentially('paper boats')
  await field.press('Enter')
  await field.fill('Meanwhile')
  control.releaseHeld({ on: 'bot:command' })
  await emma.says('music.err.slow_down').waitFor()
  assert.equal(await draft(emma), 'Meanwhile')
  await field.press('Enter')
  await emma.marked('Meanwhile', 'check').waitFor()
  await page.waitForFunction(() => document.querySelector('textarea')?.value === '/play paper boats')
  await field.press('Enter')
  await page.getByTestId('bot-card').last().getByText('Paper Boats').waitFor()
  const heard = control.log({ name: 'bot:command' }).map(({ body }) => (body as { bot: string }).bot)
  assert.deepEqual(heard, ['second', 'second'])
}

/** Nobody else reads what may be a command, whatever becomes of the lists that would tell. */
async function unknownCommands(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const emma = await inChannel(context, { lang })
  const { page } = emma
  await emma.write('Any songs?')
  await emma.marked('Any songs?', 'check').waitFor()
  await emma.choose('Any songs?', 'chat.reply')
  await page.route('**/api/bots/**', (route) => route.abort())
  await emma.write('/play something private')
  await emma.says('music.err.timeout').waitFor()
  assert.equal(await draft(emma), '/play something private')
  await page.context().setOffline(true)
  context.service.control.cutSockets({ user: 'emma' })
  await page.waitForTimeout(500)
  await emma.field.press('Enter')
  await emma.says('music.err.offline').waitFor()
  assert.equal(await draft(emma), '/play something private')
  await page.context().setOffline(false)
  await page.unroute('**/api/bots/**')
  await emma.write('/shrug')
  await emma.marked('/shrug', 'check').filter({ hasText: 'Any songs?' }).waitFor()
  assert.equal(await emma.bubble('private').count(), 0)
}

/** In a server of a thousand people the menu that picks one draws only those near the shown ones. */
async function manyMembers(context: TestContext): Promise<void> {
  const emma = await inChannel(context, { lang: 'en' })
  const { page } = emma
  const member = (at: number) => ({ userId: 5000 + at, username: `user${at}`, nickname: `Name ${at}` })
  await page.route('**/api/servers/*/members', (route) =>
    route.fulfill({ json: Array.from({ length: 1000 }, (_, at) => member(at)) }),
  )
  await emma.write('/book')
  await form(emma)
    .getByRole('button', { name: /^guest:/ })
    .click()
  const rows = page.getByRole('menuitem')
  await rows.filter({ hasText: '@user0' }).waitFor()
  assert.ok((await rows.count()) < 200)
  await page.getByRole('menu').hover()
  await page.mouse.wheel(0, 100_000)
  await rows.filter({ hasText: '@user999' }).click()
  await form(emma).getByText('@user999').waitFor()
}

/** Throws all of them at the screen; a message before and one after must stay as they are. */
async function badOnes(context: TestContext): Promise<void> {
  const emma = await inChannel(context, { lang: 'en', width: 360 })
  const { page } = emma
  const strangers: string[] = []
  page.on('request', (request) => {
    const { hostname, protocol } = new URL(request.url())
    if (hostname !== '127.0.0.1' && protocol !== 'data:') strangers.push(request.url())
  })
  const channelId = Number(/channel\/(\d+)/.exec(page.url())?.[1])
  const send = (id: number, content: string, meta: unknown = null) => {
    const payload: Partial<Message> = {
      id: 1_000_000 + id,
      channelId,
      senderId: 999,
      senderName: 'Bad bot',
      senderUsername: 'bad_bot',
      senderIsBot: true,
      type: 'text',
      content,
      createdAt: new Date().toISOString().slice(0, 19).replace('T', ' '),
      meta: meta as Message['meta'],
    }
    context.service.control.send({ user: 'emma', event: 'channel:message:new', payload })
  }

  for (const [at, [name, meta]] of Object.entries(badCards).entries()) {
    send(at * 2, `card: ${name}`, meta)
    send(at * 2 + 1, `after ${name}`)
    await emma.sees(`after ${name}`)
    const outside = await page.evaluate(() => {
      const escaped: string[] = []
      for (const bubble of document.querySelectorAll('[data-testid=bubble]')) {
        const { left, right } = bubble.getBoundingClientRect()
        for (const part of bubble.querySelectorAll('[data-testid], [role=button], img')) {
          const box = part.getBoundingClientRect()
          if (box.left < left - 1 || box.right > right + 1) escaped.push(part.outerHTML.slice(0, 200))
        }
      }
      if (document.documentElement.scrollWidth > innerWidth) escaped.push('the page')
      return escaped
    })
    assert.deepEqual(outside, [], name)
  }
  const placeOfLast = () => emma.bubble('after an unknown kind').boundingBox()
  // It comes in from below.
  await page.waitForTimeout(1000)
  const before = await placeOfLast()
  await page.waitForTimeout(1500)
  assert.deepEqual(await placeOfLast(), before)
  assert.deepEqual(strangers, [])
  assert.equal(await page.evaluate(() => 'hacked' in globalThis), false)
  const note = { channelId, app: 7, senderName: PILED_HIGH, content: PILED_HIGH }
  context.service.control.send({ user: 'emma', event: 'bot:ephemeral', payload: note })
  context.service.control.send({ user: 'emma', event: 'bot:ephemeral', payload: { ...note, thinking: true } })
  await page.getByTestId('ephemeral-notes').getByText(emma.text('apps.thinking')).waitFor()
  await emma.write('Still here')
  await emma.marked('Still here', 'check').waitFor()
}

/** A song ticks, and a card changes, without a thought of the other messages. */
async function drawsItsCardAlone(context: TestContext): Promise<void> {
  const emma = await inChannel(context, { lang: 'en' })
  const { page } = emma
  await listenToDraws(page)
  await page.reload()
  await emma.write('/play lofi')
  const card = page.getByTestId('bot-card').last()
  const time = card.getByTestId('song-progress')
  await time.waitFor()
  await page.waitForTimeout(800)

  await countDraws(page, 'message', 'showAvatar')
  const shown = await time.innerText()
  await page.waitForTimeout(2200)
  assert.notEqual(await time.innerText(), shown)
  assert.deepEqual(await drawnWith(page, 'message'), [])

  await card.getByRole('button', { name: emma.text('music.btn.volup') }).click()
  await card.getByText('110').waitFor()
  assert.equal((await drawnWith(page, 'message')).length, 1)
}

/** What the card shows is told by nothing else. */
async function loseAnAnswer(context: TestContext): Promise<void> {
  const emma = await inChannel(context, { lang: 'en' })
  await emma.write('/play lofi')
  const card = emma.page.getByTestId('bot-card').last()
  const louder = card.getByRole('button', { name: emma.text('music.btn.volup') })
  const busy = card.getByRole('button', { name: emma.text('music.btn.volup'), disabled: true })
  context.service.control.addFault({ on: 'bot:component', what: 'drop', times: 1 })
  await louder.press('Enter')
  await card.getByText('110').waitFor()
  await busy.waitFor()
  await busy.waitFor({ state: 'detached' })
  await emma.page.waitForTimeout(300)
  assert.equal(await emma.page.getByRole('alert').count(), 0)
  // The button has rested meanwhile, and hears the next key all the same.
  await emma.page.keyboard.press('Enter')
  await card.getByText('120').waitFor()
}

export const tests: BrowserTest[] = [
  { name: 'a music bot hears commands and buttons, in Persian', run: (context) => music(context, 'fa') },
  { name: 'a music bot hears commands and buttons, in English', run: (context) => music(context, 'en') },
  { name: 'an app asks, refuses and answers, in Persian', run: (context) => apps(context, 'fa') },
  { name: 'an app asks, refuses and answers, in English', run: (context) => apps(context, 'en') },
  { name: 'a press that the bot took is not said to have failed', run: loseAnAnswer },
  ...inBoth('the tapped command runs, and comes back when refused', tapped),
  ...inBoth('what may be a command is not posted', unknownCommands),
  { name: 'a thousand members can be picked from', run: manyMembers },
  { name: 'bad cards stay within their bubbles', run: badOnes },
  { name: 'a ticking song draws its own card alone', run: drawsItsCardAlone },
]
