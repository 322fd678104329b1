import assert from 'node:assert/strict'
import { isolate } from '../src/i18n/direction'
import { type BrowserTest, inBoth, type TestContext } from './harness'
import { Talker } from './talker'

const HEART = '❤'

/** Sara and Liam, who have no chat yet, sit in one, each in their own language. */
async function introduce(context: TestContext, lang: 'fa' | 'en'): Promise<{ sara: Talker; liam: Talker }> {
  const [sara, liam] = await Promise.all([
    Talker.signIn(context, 'sara', { lang }),
    Talker.signIn(context, 'liam', { lang: lang === 'fa' ? 'en' : 'fa', width: 412 }),
  ])
  await sara.find('liam')
  await sara.status('status.online').waitFor()
  await sara.says('chat.empty').waitFor()
  await sara.write('سلام لیام!')
  await sara.bubble('سلام لیام!').waitFor()
  await liam.row('سلام لیام!').click()
  await liam.bubble('سلام لیام!').waitFor()
  await sara.marked('سلام لیام!', 'double-check').waitFor()
  return { sara, liam }
}

async function talk(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const { sara, liam } = await introduce(context, lang)

  await liam.field.pressSequentially('Hi Sara')
  await sara.status('chat.typing').waitFor()
  await liam.field.press('Enter')
  await sara.bubble('Hi Sara').waitFor()
  await sara.status('status.online').waitFor()

  await liam.choose('سلام لیام!', 'chat.reply')
  await liam.write('How are you?')
  await sara.bubble('How are you?').filter({ hasText: 'سلام لیام!' }).waitFor()

  await sara.bubble('Hi Sara').click({ button: 'right' })
  await sara.page.getByTestId('reaction-bar').getByRole('button', { name: HEART }).click()
  await liam.page.getByRole('checkbox', { name: HEART }).waitFor()
  await sara.choose('How are you?', 'chat.reply')
  await liam.choose('How are you?', 'common.edit')
  await liam.write('How is Tehran?')
  await sara
    .bubble('How is Tehran?')
    .filter({ hasText: sara.text('chat.edited') })
    .waitFor()
  await sara.page.getByTestId('composer').getByText('How is Tehran?').waitFor()
  await sara.button('common.cancel').click()
  await sara.bubble('How are you?').waitFor({ state: 'detached' })

  await liam.choose('Hi Sara', 'common.delete')
  await liam.button('common.delete').click()
  await sara.bubble(sara.text('chat.deleted')).waitFor()

  await sara.choose('How is Tehran?', 'chat.select')
  await sara.page.getByRole('checkbox', { name: 'سلام لیام!' }).click()
  await sara.button('chat.forward').click()
  await sara.page.getByRole('checkbox', { name: sara.text('chats.saved') }).click()
  await sara.page
    .getByRole('button', { name: sara.text('fwd.send_one', { n: lang === 'fa' ? '۱' : '1' }) })
    .click()
  await sara.button('common.back').click()
  await sara.row(sara.text('chats.saved')).click()
  await sara.bubble('How is Tehran?').waitFor()
}

async function quarrel(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const { sara, liam } = await introduce(context, lang)
  const name = isolate('Liam Ferreira')
  await sara.chooseForChat('chats.muteName', { name })
  await sara.item('chats.mute1h').click()
  await sara.chooseForChat('chats.unmuteName', { name })

  await sara.chooseForChat('block.block')
  await sara.button('block.block').click()
  await sara.page.getByRole('alert').waitFor()
  await liam.write('Are you there?')
  await liam.says('chat.sendRefused').waitFor()
  await sara.chooseForChat('block.unblock')
  await liam.write('Hello again')
  await sara.bubble('Hello again').waitFor()

  await sara.chooseForChat('chats.clearHistory')
  await sara.button('chats.clearConfirm').click()
  await sara.says('chat.empty').waitFor()
  await liam.bubble('Hello again').waitFor()

  await sara.chooseForChat('chats.deleteChat')
  await sara.button('common.delete').click()
  await sara.searchField.waitFor()
  await liam.searchField.waitFor()
  await liam.says('chat.dmUnavailable').waitFor()
}

async function mention(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const [sara, liam] = await Promise.all([
    Talker.signIn(context, 'sara', { lang }),
    Talker.signIn(context, 'liam', { lang }),
  ])
  await sara.row('Game night').click()
  await sara.field.pressSequentially('Bring dice @lia')
  await sara.page.getByTestId('mention-list').getByText('Liam Ferreira').click()
  await sara.field.press('Enter')
  await liam.row('Bring dice').getByLabel(liam.text('chat.mentionTitle')).waitFor()
  await liam.row('Bring dice').click()
  await liam.bubble('Bring dice').waitFor()

  await sara.write('Is @emma coming?')
  await sara.bubble('coming?').getByRole('link').click()
  await sara.button('info.message').click()
  await sara.title.getByText('Emma Clarke').waitFor()
}

async function findAgain(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang })
  const { control } = context.service
  control.addFault({ on: 'GET /chats/:id/messages', what: 'hold' })
  await sara.row('Emma Clarke').click()
  await sara.write('Where was it?')
  await sara.bubble('Where was it?').waitFor()
  await sara.page.getByRole('progressbar').waitFor()
  control.liftFaults()
  await sara.bubble('breakfast').waitFor()
  await sara.field.fill(`A long story${'\nand then'.repeat(60)}`)
  await sara.field.press('Enter')
  for (const count of Array(12).keys()) await sara.write(`Line ${count}!`)
  await sara.bubble('Line 11!').waitFor()
  await sara.button('chat.searchMessages').click()
  const fault = {
    on: 'GET /chats/:id/messages/search',
    what: 'answer',
    status: 500,
    body: {},
    times: 1,
  } as const
  control.addFault(fault)
  await sara.page.getByPlaceholder(sara.text('chat.searchHere')).fill('see you')
  await sara.says('channel.searchFailed').waitFor()
  await sara.page.getByPlaceholder(sara.text('chat.searchHere')).fill('see you soon')
  await sara.page.getByTestId('search-hit').filter({ hasText: 'How do you say' }).click()
  await sara.sees('How do you say')

  await sara.button('chat.searchMessages').click()
  await sara.page.getByPlaceholder(sara.text('chat.searchHere')).fill('long story')
  await sara.page.getByTestId('search-hit').click()
  await sara.page.waitForFunction(() => {
    const all = [...document.querySelectorAll('[data-testid=bubble]')]
    const story = all.find((one) => one.textContent.includes('long story'))
    const { top = 0 } = story?.getBoundingClientRect() ?? {}
    return top > 0 && top < innerHeight / 2
  })

  // What was found must not cover the answer to it.
  await sara.button('chat.searchMessages').click()
  await sara.page.getByPlaceholder(sara.text('chat.searchHere')).fill('long story')
  await sara.page.getByTestId('search-hit').waitFor()
  await sara.write('Too long')
  await sara.page.getByTestId('search-hit').waitFor({ state: 'detached' })
  await sara.sees('Too long')
}

/** The words typed after it are a new message, not a change that nobody sees. */
async function deleteWhileEditing(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  await sara.row('Emma Clarke').click()
  await sara.write('Wrong chat')
  await sara.marked('Wrong chat', 'check').waitFor()
  await sara.choose('Wrong chat', 'common.edit')
  await sara.choose('Wrong chat', 'common.delete')
  await sara.button('common.delete').click()
  await sara.bubble(sara.text('chat.deleted')).waitFor()
  await sara.write('Right chat')
  await sara.marked('Right chat', 'check').waitFor()
}

type Watching = typeof globalThis & { watched: { elements: number; most: number; gaps: number } }

/** Follows the bubbles of a text from frame to frame. */
function watchBubbles(text: string): void {
  const watched = { elements: 0, most: 0, gaps: 0 }
  const seen = new Set<Element>()
  const eye = {
    look() {
      const all = [...document.querySelectorAll('[data-testid=bubble]')]
      const now = all.filter((bubble) => bubble.textContent.includes(text))
      if (seen.size > 0 && now.length === 0) watched.gaps += 1
      now.forEach((bubble) => seen.add(bubble))
      watched.elements = seen.size
      watched.most = Math.max(watched.most, now.length)
      requestAnimationFrame(() => eye.look())
    },
  }
  eye.look()
  Object.assign(globalThis, { watched })
}

/** Someone else loads the chat's last page, which counts as reading it. */
export async function reads(context: TestContext, user: string, chatPath: string): Promise<void> {
  const { token } = context.service.control.signIn({ user })
  const url = `${context.serviceUrl}/api${chatPath.replace('/chat/', '/chats/')}/messages`
  const answer = await fetch(url, { headers: { Authorization: `Bearer ${token}` } })
  assert.ok(answer.ok)
}

async function staysOne(context: TestContext, late: 'message:send' | 'message:sent'): Promise<void> {
  const { control } = context.service
  const sara = await Talker.signIn(context, 'sara')
  await sara.row('Emma Clarke').click()
  await sara.bubble('breakfast').waitFor()
  await sara.page.evaluate(watchBubbles, 'On my way')

  control.addFault({ on: late, what: 'hold' })
  await sara.write('On my way')
  await sara.marked('On my way', 'check').waitFor()
  control.liftFaults({ on: late })
  await reads(context, 'emma', new URL(sara.page.url()).pathname)
  await sara.marked('On my way', 'double-check').waitFor()

  const watched = await sara.page.evaluate(() => (globalThis as Watching).watched)
  assert.deepEqual(watched, { elements: 1, most: 1, gaps: 0 })
}

/** Shown as done on a line that nobody knows to be dead, and gone from the memory with the app. */
async function changesOutliveTheApp(context: TestContext): Promise<void> {
  const { sara, liam } = await introduce(context, 'en')
  for (const text of ['On Monday', 'A secret']) {
    await sara.write(text)
    await liam.bubble(text).waitFor()
  }
  context.service.control.freezeSockets({ user: 'sara' })
  await sara.choose('On Monday', 'common.edit')
  await sara.write('On Tuesday')
  await sara.bubble('On Tuesday').waitFor()
  await sara.choose('A secret', 'common.delete')
  await sara.button('common.delete').click()
  await sara.bubble(sara.text('chat.deleted')).waitFor()

  await sara.page.reload()
  await liam.bubble('On Tuesday').waitFor()
  await liam.bubble('A secret').waitFor({ state: 'detached' })
  await sara.bubble('On Tuesday').waitFor()
  await sara.bubble('A secret').waitFor({ state: 'detached' })
}

async function leavesBeforeItCame(context: TestContext): Promise<void> {
  const { sara, liam } = await introduce(context, 'en')
  await sara.button('common.back').click()
  await sara.page.reload()
  await liam.write('Are you there?')
  const unread = sara.row('Are you there?').getByLabel(sara.text('srv.newMessages_one', { n: '1' }))
  await unread.waitFor()

  const { control } = context.service
  control.addFault({ on: 'GET /chats/:id/messages', what: 'hold' })
  await sara.row('Are you there?').click()
  await sara.title.waitFor()
  await sara.button('common.back').click()
  control.liftFaults()
  await sara.searchField.waitFor()
  await unread.waitFor()
  await liam.marked('Are you there?', 'check').waitFor()

  await sara.row('Are you there?').click()
  await liam.marked('Are you there?', 'double-check').waitFor()
  await sara.button('common.back').click()
  await unread.waitFor({ state: 'detached' })
}

/** The service writes in Persian; whoever has read it in English sends English on. */
async function sendsOnWhatWasRead(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.row('Hello hello').click()
  await sara.choose('Hello hello', 'chat.forward')
  await sara.page.getByRole('checkbox', { name: 'Emma' }).click()
  await sara.page.getByRole('button', { name: sara.text('fwd.send_one', { n: '1' }) }).click()
  await sara.button('common.back').click()
  await sara.row('Emma').click()
  await sara.bubble('Hello hello').waitFor()
}

/** Else a message might be sent on to somebody whom nobody chose. */
async function picksInPeace(context: TestContext): Promise<void> {
  const { control } = context.service
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.row('Emma').click()
  await sara.choose('breakfast', 'chat.forward')
  const picks = sara.page.getByTestId('chat-pick')
  await picks.first().waitFor()
  const before = await picks.allInnerTexts()
  const conversationId = Number(new URL(sara.page.url()).pathname.split('/').at(-1))
  const payload = { conversationId, type: 'text', content: 'Look up', tempId: 'x', clientId: 'x' }
  control.act({ user: 'emma', event: 'message:send', payload })
  await sara.bubble('Look up').waitFor()
  assert.deepEqual(await picks.allInnerTexts(), before)
}

/** A link is one to the browser, too, and its words can be marked without opening it. */
async function usesLink(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const { page } = sara
  await sara.row('Emma').click()
  await sara.write('Look at https://example.com/a?b=1.')
  const link = sara.bubble('Look at').getByRole('link')
  assert.equal(await link.getAttribute('href'), 'https://example.com/a?b=1')
  for (const way of [{}, { modifiers: ['ControlOrMeta' as const] }, { button: 'middle' as const }]) {
    const [opened] = await Promise.all([page.context().waitForEvent('page'), link.click(way)])
    // A window that is closed while it opens may never say that it has gone.
    await opened.waitForLoadState()
    await opened.close()
  }

  const { x, y, width, height } = (await link.boundingBox())!
  await page.mouse.move(x + 20, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + width - 20, y + height / 2, { steps: 4 })
  await page.mouse.up()
  assert.match(await page.evaluate(() => String(getSelection())), /example/)
  // On the words beside it the app's own menu opens; by then a window would have.
  await sara.bubble('Look at').click({ button: 'right', position: { x: 20, y: 12 } })
  await sara.item('chat.reply').waitFor()
  assert.equal(page.context().pages().length, 1)
}

export const tests: BrowserTest[] = [
  ...inBoth('two people find each other and talk', talk),
  ...inBoth('two people fall out', quarrel),
  ...inBoth('a group member is mentioned', mention),
  ...inBoth('an old message is found again', findAgain),
  { name: 'a link is one to the browser, too', run: usesLink },
  { name: 'a notice of the service is sent on as it was read', run: sendsOnWhatWasRead },
  { name: 'news moves no chat while one is picked', run: picksInPeace },
  { name: 'a message is deleted while it is being edited', run: deleteWhileEditing },
  { name: 'an edit and a deletion on a dead line outlive the app', run: changesOutliveTheApp },
  { name: 'a chat that was left before its messages came stays unread', run: leavesBeforeItCame },
  {
    name: 'a sent message stays one element when the event comes first',
    run: (context) => staysOne(context, 'message:send'),
  },
  {
    name: 'a sent message stays one element when the acknowledgement comes first',
    run: (context) => staysOne(context, 'message:sent'),
  },
]
