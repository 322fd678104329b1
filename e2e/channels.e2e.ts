import assert from 'node:assert/strict'
import { TestDevice } from '../service/testDevice'
import type { Server, ServerDetail } from '../src/core/protocol'
import { iconPaths } from '../src/ui/iconPaths'
import { type BrowserTest, inBoth, type TestContext } from './harness'
import { Talker } from './talker'

const STUDIO = 'استودیو باران'
const LOBBY = 'عمومی'
const MAKERS = 'سازنده\u200cها'
/** More than a channel loads at first. */
const MANY = 60

const channelRow = ({ page }: Talker, name: string) => page.getByRole('button', { name, exact: true })
const header = ({ page }: Talker) => page.getByTestId('channel-title')
const note = ({ page }: Talker) => page.getByTestId('composer-note')

async function enterStudio(talker: Talker): Promise<void> {
  await talker.page.getByRole('tab', { name: talker.text('nav.channels') }).click()
  await talker.page.getByTestId('server-row').filter({ hasText: STUDIO }).click()
  await talker.button('srv.enterServer').click()
  await channelRow(talker, LOBBY).waitFor()
}

/** The owner at a device without an app, and where things are in the server. */
async function owner({ service }: TestContext) {
  const omid = new TestDevice(service, 'omid')
  const servers = (await omid.rest<Server[]>('GET /servers/mine')).body
  const server = `/servers/${servers.find(({ name }) => name === STUDIO)?.id}`
  const { channels } = (await omid.rest<ServerDetail>(`GET ${server}`)).body
  const channel = (name: string) => channels.find((channel) => channel.name === name)?.id
  return { omid, server, channel }
}

async function meetInChannel(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const { omid, server, channel } = await owner(context)
  const [sara, reza] = await Promise.all([
    Talker.signIn(context, 'sara', { lang }),
    Talker.signIn(context, 'reza', { lang: lang === 'fa' ? 'en' : 'fa', width: 320 }),
  ])
  await Promise.all([enterStudio(sara), enterStudio(reza)])
  await channelRow(reza, LOBBY).click()
  await reza.field.pressSequentially(`@${MAKERS.slice(0, 5)}`)
  await reza.page.getByTestId('mention-list').getByText(MAKERS).click()
  await reza.field.pressSequentially('who is in?')
  await reza.field.press('Enter')

  await channelRow(sara, LOBBY).getByLabel(sara.text('chat.mentionTitle')).waitFor()
  await channelRow(sara, LOBBY).click()
  await sara.choose('who is in?', 'pins.pin')
  await sara.page.getByRole('alert').getByText(sara.text('pins.pinnedDone')).waitFor()
  await sara.choose('who is in?', 'chat.reply')
  await sara.field.pressSequentially('I am')
  await header(reza).getByText('سارا').waitFor()
  await sara.field.press('Enter')
  await reza.bubble('I am').filter({ hasText: 'who is in?' }).waitFor()

  for (const count of Array(MANY).keys()) {
    await omid.rest(`POST /channels/${channel(LOBBY)}/messages`, { type: 'text', content: `Line ${count}!` })
  }
  await sara.sees(`Line ${MANY - 1}!`)
  await reza.sees(`Line ${MANY - 1}!`)
  const fault = { on: 'GET /channels/:id/pins', what: 'answer', status: 500, body: {}, times: 1 } as const
  context.service.control.addFault(fault)
  await reza.button('pins.title').click()
  await reza.button('common.retry').click()
  await reza.page.getByRole('button', { name: 'who is in?' }).click()
  await reza.sees('who is in?')

  await sara.button('channel.searchMessages').click()
  await sara.page.getByPlaceholder(sara.text('channel.searchPh')).fill('Thank you! my')
  await sara.page.getByTestId('search-hit').click()
  await sara.sees('My Persian stops at')

  await Promise.all([sara.button('channel.back').click(), reza.button('channel.back').click()])
  await channelRow(reza, 'کافه').click()
  await reza.button('channel.voiceJoin').click()
  await sara.page.getByTestId('voice-person').filter({ hasText: 'رضا' }).waitFor()
  await channelRow(sara, 'کافه').click()
  await sara.page.getByTestId('room-person').filter({ hasText: 'رضا' }).waitFor()

  // The own switch stays on, but nobody hears him any more.
  const himself = reza.says('call.you').locator('..')
  const crossedOut = himself.locator(`path[d="${iconPaths['mic-off']}"]`)
  await himself.waitFor()
  assert.equal(await crossedOut.count(), 0)
  const { user } = context.service.control.signIn({ user: 'reza' })
  await omid.rest(`PUT ${server}/members/${user.id}/voice`, { mute: true })
  await crossedOut.waitFor()
}

/** All that was seen there the last time has made room for what came since. */
async function comeBackToMany(context: TestContext): Promise<void> {
  const { omid, channel } = await owner(context)
  const sara = await Talker.signIn(context, 'sara', { touch: true })
  await enterStudio(sara)
  const below = async () => {
    await channelRow(sara, LOBBY).click()
    await sara.page.getByTestId('bubble').first().waitFor()
    await sara.page.waitForTimeout(1200)
    return sara.page.evaluate(() => {
      const bubbles = [...document.querySelectorAll('[data-testid=bubble]')]
      const composer = document.querySelector('[data-testid=composer]')!.getBoundingClientRect()
      return Math.max(...bubbles.map((one) => one.getBoundingClientRect().bottom)) - composer.top
    })
  }
  for (const many of [140, 1, 3, 60, 130]) {
    for (const count of Array(many).keys()) {
      const content = `پیام ${count} `.repeat(count % 3 ? 1 : 20)
      await omid.rest(`POST /channels/${channel(LOBBY)}/messages`, { type: 'text', content })
    }
    const hidden = await below()
    assert.ok(hidden <= 0, `after ${many} more, ${hidden} px of the newest message are out of sight`)
    await sara.button('channel.back').click()
  }
}

/** One odd entry in an answer takes nothing else along; and a role that is locked says so. */
async function oddAnswers(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const answer = (on: string, body: unknown) =>
    context.service.control.addFault({ on, what: 'answer', status: 200, body, times: 1 })
  await sara.page.getByRole('tab', { name: sara.text('nav.channels') }).click()
  answer('GET /servers/discover', [null, {}, { id: 5 }, { id: 6, name: 'Chess' }])
  await sara.button('discover.newChannels').click()
  await sara.page.getByText('Chess', { exact: true }).waitFor()
  await sara.page.keyboard.press('Escape')

  await enterStudio(sara)
  await channelRow(sara, LOBBY).click()
  answer('GET /channels/:id/pins', [null, { id: 3 }, { id: 4, content: 'Read me', senderName: 7 }])
  await sara.button('pins.title').click()
  await sara.page.getByRole('button', { name: 'Read me' }).waitFor()
  await sara.page.keyboard.press('Escape')

  await sara.button('channel.back').click()
  await sara.button('srv.manage.members').click()
  const liam = sara.page.getByTestId('member-row').filter({ hasText: 'Liam' })
  await liam.getByRole('button', { name: sara.text('group.more') }).click()
  await sara.item('mod.roles').click()
  const locked = sara.page.getByRole('checkbox', { name: 'Helpers', disabled: true })
  // A forced click does not wait until the sheet has risen.
  await locked.hover()
  await locked.click({ force: true })
  await sara.page.getByRole('alert').getByText(sara.text('mod.roleLocked')).waitFor()
}

async function mayNotWrite(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const { omid, server, channel } = await owner(context)
  const liam = await Talker.signIn(context, 'liam', { lang })
  const device = new TestDevice(context.service, 'liam')
  const write = async (name: string) =>
    (await device.rest(`POST /channels/${channel(name)}/messages`, { type: 'text', content: 'Hi' })).status
  await enterStudio(liam)
  await channelRow(liam, 'اعلان\u200cها').click()
  await note(liam).getByText(liam.text('channel.announceLocked')).waitFor()
  assert.equal(await liam.field.count(), 0)
  assert.equal(await write('اعلان\u200cها'), 403)

  await liam.button('channel.back').click()
  await channelRow(liam, LOBBY).click()
  await liam.field.fill('Half a thought')
  await omid.rest(`PUT ${server}/members/${device.id}/timeout`, { seconds: 600 })
  await note(liam).waitFor()
  await liam.field.waitFor({ state: 'hidden' })
  assert.equal(await write(LOBBY), 403)
  await omid.rest(`DELETE ${server}/members/${device.id}/timeout`)
  await note(liam).waitFor({ state: 'detached' })
  assert.equal(await liam.field.inputValue(), 'Half a thought')

  // The microphone must not listen on behind the note.
  await liam.field.fill('')
  await liam.button('chat.voice').click()
  await liam.page.getByTestId('recording').getByText(/[1۱]$/).waitFor()
  await omid.rest(`PUT ${server}/members/${device.id}/timeout`, { seconds: 600 })
  await note(liam).waitFor()
  await omid.rest(`DELETE ${server}/members/${device.id}/timeout`)
  await liam.page.getByTestId('recording').getByText(liam.text('player.voiceMessage')).waitFor()
}

/** What somebody writes elsewhere outlives the channel that it covers. */
async function loseChannels(context: TestContext): Promise<void> {
  const { omid, server, channel } = await owner(context)
  const liam = await Talker.signIn(context, 'liam', { lang: 'en' })
  await enterStudio(liam)
  await channelRow(liam, 'english-corner').click()
  await header(liam).getByText('english-corner').waitFor()
  await omid.rest(`DELETE ${server}/channels/${channel('english-corner')}`)
  await liam.says('channel.notFound').waitFor()

  await liam.button('channel.back').click()
  await channelRow(liam, LOBBY).click()
  await liam.choose('weekly call', 'abuse.title')
  await liam.button('abuse.reason.spam').click()
  const report = liam.page.getByLabel(liam.text('abuse.notePh'))
  await report.fill('Too long a story')
  await omid.rest(`DELETE ${server}/members/${new TestDevice(context.service, 'liam').id}`)
  await liam.says('srv.removedFromServer').waitFor()
  assert.equal(await report.inputValue(), 'Too long a story')
  // To the reasons, then to the channel that is no more.
  await liam.button('common.back').click()
  await liam.button('common.back').click()
  await liam.page.getByRole('heading', { name: liam.text('srv.serversTitle') }).waitFor()
}

/** What waits stands there before the channel's page has come. */
async function opensAtItsEnd(context: TestContext): Promise<void> {
  const { control } = context.service
  const emma = await Talker.signIn(context, 'emma', { height: 600, reducedMotion: true })
  await enterStudio(emma)
  await channelRow(emma, LOBBY).click()
  await emma.sees('ساعت ۵')
  control.addFault({ on: 'POST /channels/:id/messages', what: 'answer', status: 503 })
  control.refuseHandshakes({ times: 1000, message: 'busy' })
  control.cutSockets({ user: 'emma' })
  for (const text of ['Wait for me', 'Here I am']) await emma.write(text)
  // The page has to come within the first frame, which it does most times.
  for (let times = 0; times < 4; times += 1) {
    await emma.page.goto(context.baseUrl)
    await enterStudio(emma)
    await channelRow(emma, LOBBY).click()
    await emma.bubble('ساعت ۵').waitFor({ state: 'attached' })
    await emma.page.waitForTimeout(300)
    await emma.sees('Here I am')
  }
}

/** Whoever sees nothing happen picks the message again. */
async function looksFarBack(context: TestContext): Promise<void> {
  const { control } = context.service
  const { omid, channel } = await owner(context)
  for (const count of Array(MANY).keys()) {
    await omid.rest(`POST /channels/${channel(LOBBY)}/messages`, { type: 'text', content: `Line ${count}!` })
  }
  const sara = await Talker.signIn(context, 'sara')
  await enterStudio(sara)
  await channelRow(sara, LOBBY).click()
  await sara.sees(`Line ${MANY - 1}!`)
  control.addFault({ on: 'GET /channels/:id/messages', what: 'hold' })
  await sara.button('channel.searchMessages').click()
  await sara.page.getByPlaceholder(sara.text('channel.searchPh')).fill('Thank you! my')
  await sara.page.getByTestId('search-hit').click()
  // The one at the beginning of the list is out of sight.
  await sara.page.waitForFunction(() => {
    const spinners = [...document.querySelectorAll('[role=progressbar]')]
    return spinners.some((one) => one.getBoundingClientRect().top > innerHeight / 3)
  })
  control.liftFaults()
  await sara.sees('My Persian stops at')
  assert.equal(await sara.page.getByRole('progressbar').count(), 0)

  // What was found must not cover what is picked elsewhere.
  await sara.choose('My Persian stops at', 'pins.pin')
  await sara.button('channel.searchMessages').click()
  await sara.page.getByPlaceholder(sara.text('channel.searchPh')).fill('Line')
  await sara.page.getByTestId('search-hit').first().waitFor()
  await sara.button('pins.title').click()
  await sara.page.getByRole('button', { name: 'My Persian stops at' }).click()
  await sara.page.getByTestId('search-hit').first().waitFor({ state: 'detached' })
  await sara.button('channel.searchMessages').click()
  await sara.page.getByPlaceholder(sara.text('channel.searchPh')).fill('Line')
  await sara.page.getByTestId('search-hit').first().waitFor()
  await sara.write('Found it')
  await sara.page.getByTestId('search-hit').first().waitFor({ state: 'detached' })
}

/** A finger is on its way to one of them. */
async function staysInPlace(context: TestContext): Promise<void> {
  const { omid, server } = await owner(context)
  const sara = await Talker.signIn(context, 'sara', { lang: 'en', height: 480 })
  await enterStudio(sara)
  const { page } = sara
  const top = async (name: string) => (await channelRow(sara, name).boundingBox())?.y
  await page.mouse.move(99, 240)
  await page.mouse.wheel(0, 90)
  await page.waitForTimeout(300)
  const before = await top('english-corner')
  const add = (name: string) => omid.rest(`POST ${server}/channels`, { name, type: 'text', sectionId: null })
  await add('newcomers')
  await channelRow(sara, 'newcomers').waitFor()
  await page.waitForTimeout(300)
  assert.equal(await top('english-corner'), before)

  // Whoever looks at the beginning sees what comes there.
  await page.mouse.wheel(0, -900)
  await page.waitForTimeout(300)
  const first = await top('newcomers')
  const { channels } = (await omid.rest<ServerDetail>(`GET ${server}`)).body
  const newcomers = channels.find(({ name }) => name === 'newcomers')
  await omid.rest(`DELETE ${server}/channels/${newcomers?.id}`)
  await channelRow(sara, 'newcomers').waitFor({ state: 'detached' })
  await add('latecomers')
  await channelRow(sara, 'latecomers').waitFor()
  await page.waitForTimeout(300)
  assert.equal(await top('latecomers'), first)
}

export const tests: BrowserTest[] = [
  ...inBoth('two people meet in a channel', meetInChannel),
  ...inBoth('who may not write in a channel reads why', mayNotWrite),
  { name: 'a channel in which something waits opens at its newest message', run: opensAtItsEnd },
  { name: 'a channel opens at its newest message, however much came', run: comeBackToMany },
  { name: 'the channels on screen stay in place while others come above', run: staysInPlace },
  { name: 'a message that is far back is seen to be looked for', run: looksFarBack },
  { name: 'losing a channel takes nothing that is written elsewhere', run: loseChannels },
  { name: 'odd entries in answers take nothing else along', run: oddAnswers },
]
