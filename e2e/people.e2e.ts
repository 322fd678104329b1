import assert from 'node:assert/strict'
import { PASSWORD } from '../service/seed/people'
import type { ContactSyncBody } from '../src/core/protocol'
import type { BrowserTest, OpenOptions, TestContext } from './harness'
import { Talker } from './talker'

const GROUP = 'Night hikers'

const openFriends = (talker: Talker) => talker.button('friends.title').click()
const friend = (talker: Talker, username: string) =>
  talker.page.getByTestId('friend-row').filter({ hasText: `@${username}` })
const member = (talker: Talker, username: string) =>
  talker.page.getByTestId('group-member').filter({ hasText: `@${username}` })
const pick = (talker: Talker, username: string) =>
  talker.page.getByTestId('friend-pick').filter({ hasText: `@${username}` })

/** One asks by username, the other finds the request and accepts. */
async function becomeFriends(one: Talker, other: Talker, names: [string, string]): Promise<void> {
  await openFriends(one)
  await one.button('friends.add').click()
  const field = one.page.getByPlaceholder(one.text('friends.usernamePh'))
  await field.fill(`@${names[1]}`)
  await field.press('Enter')
  await one.page
    .getByRole('alert')
    .filter({ hasText: one.text('friends.requestSent') })
    .waitFor()
  await one.page.getByRole('tab', { name: one.text('friends.pending') }).click()
  await friend(one, names[1]).waitFor()
  await one.button('common.back').click()

  await openFriends(other)
  await other.page.getByRole('tab', { name: other.text('friends.pending') }).click()
  await friend(other, names[0])
    .getByRole('button', { name: other.text('friends.accept') })
    .click()
  await friend(other, names[0]).waitFor({ state: 'detached' })
  await other.page.getByRole('tab', { name: other.text('friends.tabAll') }).click()
  await friend(other, names[0]).waitFor()
  await other.button('common.back').click()
}

const liftsBan = async (owner: Talker, name: string) => {
  await owner.button('group.more').click()
  await owner.item('group.banned').click()
  const banned = owner.page.getByTestId('banned').filter({ hasText: name })
  await banned.getByRole('button', { name: owner.text('group.unban') }).click()
  await owner.says('group.bannedEmpty').waitFor()
  await owner.page.keyboard.press('Escape')
  await owner.says('group.bannedEmpty').waitFor({ state: 'detached' })
}

/** Puts somebody out, and tells whether for good. */
async function putsOut(owner: Talker, username: string, bans: boolean): Promise<void> {
  await member(owner, username)
    .getByRole('button', { name: owner.text('info.removeMember') })
    .click()
  if (bans) await owner.page.getByRole('checkbox', { name: owner.text('group.banToo') }).click()
  await owner.button('common.delete').click()
  await member(owner, username).waitFor({ state: 'detached' })
}

const managesAGroup = (lang: OpenOptions['lang']) => async (context: TestContext) => {
  const { service } = context
  const one = lang === 'en' ? '1' : '۱'
  const reza = await Talker.signIn(context, 'reza', { lang })
  const liam = await Talker.signIn(context, 'liam', { lang })
  await becomeFriends(reza, liam, ['reza', 'liam'])

  await reza.button('chats.newGroup').click()
  await reza.page.getByPlaceholder(reza.text('group.namePh')).fill(` ${GROUP} `)
  await pick(reza, 'liam').click()
  await reza.page.getByRole('button', { name: reza.text('group.createWith_one', { n: one }) }).click()
  await reza.title.getByText(GROUP).waitFor()
  await liam.row(GROUP).waitFor()

  service.control.makeGroupAdmin({ user: 'liam', group: GROUP })
  await reza.title.click()
  await member(reza, 'liam').waitFor()
  await putsOut(reza, 'liam', false)
  await liam.row(GROUP).waitFor({ state: 'detached' })

  await reza.button('info.add').click()
  const box = reza.page.getByTestId('group-invite')
  await pick(reza, 'liam').click()
  const link = await box.getByText('/join/').innerText()
  await reza.page.getByRole('button', { name: reza.text('info.addN_one', { n: one }) }).click()
  await member(reza, 'liam').waitFor()
  await liam.row(GROUP).waitFor()

  await putsOut(reza, 'liam', true)
  await liam.row(GROUP).waitFor({ state: 'detached' })
  const web = await liam.page.context().newPage()
  const joins = async () => {
    await web.goto(link)
    await web.locator('[name=identifier]').fill('liam')
    await web.locator('[name=password]').fill(PASSWORD)
    await web.locator('button').click()
  }
  await joins()
  await web.getByRole('alert').getByText(/./).waitFor()
  assert.equal(await liam.row(GROUP).count(), 0)

  await liftsBan(reza, 'Liam')
  await joins()
  await member(reza, 'liam').waitFor()
  await liam.row(GROUP).waitFor()
  await liam.row(GROUP).click()
  await liam.title.getByText(GROUP).waitFor()

  await reza.button('group.more').click()
  await reza.item('group.delete').click()
  await reza.button('common.delete').click()
  await reza.searchField.waitFor()
  await liam.searchField.waitFor()
  assert.equal(await liam.row(GROUP).count(), 0)
}

/** A first load that fails is no end, and a call that comes meanwhile neither. */
async function survivesBadMoments(context: TestContext): Promise<void> {
  const { control } = context.service
  const sara = await Talker.signIn(context, 'sara')
  control.addFault({ on: 'GET /chats/:id/info', what: 'answer', status: 500, body: {}, times: 1 })
  await sara.row('Game night').click()
  await sara.title.click()
  await sara.button('common.retry').click()
  await member(sara, 'liam').waitFor()
  await sara.button('common.back').last().click()
  await sara.button('common.back').click()

  await sara.button('chats.newGroup').click()
  await sara.page.getByPlaceholder(sara.text('group.namePh')).fill(GROUP)
  await pick(sara, 'mina').click()
  control.addFault({ on: 'POST /chats/group', what: 'hold' })
  await sara.page.getByRole('button', { name: sara.text('group.createWith_one', { n: '۱' }) }).click()
  const omid = await Talker.signIn(context, 'omid')
  await omid.row('سارا').click()
  await omid.button('call.start').click()
  await sara.button('call.accept').click()
  await sara.button('call.minimize').waitFor()
  control.liftFaults()
  await sara.page
    .getByRole('alert')
    .filter({ hasText: sara.text('group.created') })
    .waitFor()
  await sara.button('call.minimize').click()
  await sara.title.getByText(GROUP).waitFor()
}

const BOOK_SIZE = 2000
const HOURS = 3_600_000

const numberOf = (index: number) => `0935${1_000_000 + index}`
const card = (name: string, number: string) => `BEGIN:VCARD\nFN:${name}\nTEL:${number}\nEND:VCARD\n`

/** A browser has no phone book: the user picks a file of contacts, and the app keeps what was in it. */
async function pickBook(talker: Talker): Promise<void> {
  const cards = Array.from({ length: BOOK_SIZE - 1 }, (_, index) => card(`Person ${index}`, numberOf(index)))
  const text = card('Reza from work', '0912 111 0004') + cards.join('')
  const choosing = talker.page.waitForEvent('filechooser')
  await talker.button('contacts.continue').click()
  const file = { name: 'contacts.vcf', mimeType: 'text/vcard', buffer: Buffer.from(text) }
  await (await choosing).setFiles(file)
}

async function syncsChangesOnly(context: TestContext): Promise<void> {
  const { control } = context.service
  const uploads = () =>
    control.log({ name: 'POST /contacts/sync' }).map(({ body }) => {
      const { full, items, removed } = body as ContactSyncBody
      return { full, items: items.length, removed: removed.length }
    })
  const emma = await Talker.signIn(context, 'emma', { lang: 'en', isNewcomer: true })
  await pickBook(emma)
  await emma.page.getByTestId('found-contact').filter({ hasText: 'Reza from work' }).waitFor()
  const whole = { full: true, items: BOOK_SIZE, removed: 0 }
  assert.deepEqual(uploads(), [whole])

  // Somebody is called by another name, somebody is gone.
  await emma.page.evaluate(() => {
    const people = JSON.parse(localStorage['tavik-phonebook.json']) as { name: string }[]
    people.splice(5, 1)
    people[7]!.name = 'Renamed'
    localStorage['tavik-phonebook.json'] = JSON.stringify(people)
  })
  // The app looks again some hours later.
  await emma.page.clock.install({ time: Date.now() + 7 * HOURS })
  await emma.page.goto(context.baseUrl)
  await emma.searchField.waitFor()
  while (uploads().length < 2) await emma.page.waitForTimeout(100)
  assert.deepEqual(uploads(), [whole, { full: false, items: 1, removed: 1 }])
}

export const tests: BrowserTest[] = [
  { name: 'friends make and manage a group in Persian', isLong: true, run: managesAGroup('fa') },
  { name: 'friends make and manage a group in English', isLong: true, run: managesAGroup('en') },
  { name: 'a failed load and a call are no dead ends', run: survivesBadMoments },
  { name: 'a phone book goes up once, and then its changes', run: syncsChangesOnly },
]
