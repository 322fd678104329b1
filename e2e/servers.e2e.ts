import assert from 'node:assert/strict'
import type { Server, ServerDetail } from '../src/core/protocol'
import type { TextKey } from '../src/i18n/textTables'
import type { BrowserTest, TestContext } from './harness'
import { Talker } from './talker'

/** What somebody asks of the service themselves, past the app. */
function requester({ service, serviceUrl }: TestContext, user: string) {
  const { token } = service.control.signIn({ user })
  return async <Answer>(route: string, body?: unknown): Promise<{ status: number; body: Answer }> => {
    const [method = '', path] = route.split(' ')
    const answer = await fetch(`${serviceUrl}/api${path}`, {
      method,
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    return { status: answer.status, body: (await answer.json()) as Answer }
  }
}

const openServers = (talker: Talker) =>
  talker.page.getByRole('tab', { name: talker.text('nav.channels') }).click()

const field = (talker: Talker, key: TextKey) => talker.page.getByLabel(talker.text(key), { exact: true })

/** The name of the server on display. */
const serverName = (talker: Talker) => talker.page.getByTestId('server-name')

const member = (talker: Talker, name: string) =>
  talker.page.getByTestId('member-row').filter({ hasText: name })

/** Opens what can be done to a member. */
const memberMenu = (talker: Talker, name: string) =>
  member(talker, name)
    .getByRole('button', { name: talker.text('group.more') })
    .click()

async function makeServer(owner: Talker, name: string): Promise<string> {
  await openServers(owner)
  await owner.button('srv.createOrJoin').click()
  await owner.button('srv.createServer').click()
  await field(owner, 'srv.serverName').fill(name)
  await owner.button('srv.createBtn').click()
  await serverName(owner).getByText(name).waitFor()

  await owner.button('srv.manage.newCategory').click()
  await field(owner, 'srv.manage.categoryName').fill('Games')
  await owner.button('srv.manage.categoryCreate').click()
  await owner.page.getByText('Games', { exact: true }).waitFor()

  for (const [type, channel] of [
    ['channel.typeText', 'rules'],
    ['channel.typeVoice', 'table one'],
  ] as const) {
    // The last is that of the new category.
    await owner.button('channel.addNew').last().click()
    await owner.page.getByRole('radio', { name: owner.text(type) }).click()
    await field(owner, 'channel.name').fill(channel)
    await owner.button('channel.createBtn').click()
    await owner.page.getByRole('button', { name: channel, exact: true }).waitFor()
  }

  await serverName(owner).click()
  const code = owner.page.getByTestId('invite-code')
  const written = await code.innerText()
  await owner.page.keyboard.press('Escape')
  await code.waitFor({ state: 'detached' })
  return written
}

async function join(guest: Talker, code: string): Promise<void> {
  await guest.button('srv.createOrJoin').click()
  await guest.button('srv.joinByCode').click()
  await field(guest, 'srv.inviteCode').fill(code)
  await field(guest, 'srv.inviteCode').press('Enter')
}

/** One makes a server; the other comes, is held back, put out, shut out, and let in again. */
async function lifeOfAServer(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const [owner, guest] = await Promise.all([
    Talker.signIn(context, 'omid', { lang }),
    Talker.signIn(context, 'emma', { lang }),
  ])
  const code = await makeServer(owner, 'Night owls')
  await owner.button('srv.manage.members').click()
  await member(owner, '@omid')
    .or(member(owner, owner.text('common.you')))
    .first()
    .waitFor()

  await openServers(guest)
  await join(guest, code)
  await serverName(guest).getByText('Night owls').waitFor()
  await guest.page.getByRole('button', { name: 'table one', exact: true }).waitFor()
  assert.equal(await guest.button('channel.new').count(), 0)

  await member(owner, 'Emma').waitFor()
  context.service.control.addRole({ server: 'Night owls', name: 'Hosts', permissions: 2 })
  // The new role reaches the menus by itself, though not one that is open.
  await memberMenu(owner, 'Emma')
  for (let tries = 0; !(await owner.item('mod.roles').isVisible()); tries++) {
    assert.ok(tries < 10, 'the new role reaches nobody')
    await owner.page.keyboard.press('Escape')
    await owner.page.waitForTimeout(1000)
    await memberMenu(owner, 'Emma')
  }
  await owner.item('mod.roles').click()
  await owner.page.getByRole('checkbox', { name: 'Hosts' }).click()
  await owner.page.getByRole('checkbox', { name: 'Hosts', checked: true }).waitFor()
  await owner.button('common.close').last().click()
  // The role lets its holders make channels.
  await guest.button('channel.new').waitFor()

  await memberMenu(owner, 'Emma')
  await owner.item('mod.timeout').click()
  await owner.item('mod.for10m').click()
  await guest.page.getByText('⏳').first().waitFor()
  await guest.button('channel.new').waitFor({ state: 'detached' })

  const putOut = async (action: TextKey, confirm: TextKey, told: TextKey) => {
    await memberMenu(owner, 'Emma')
    await owner.item(action).click()
    await owner.button(confirm).click()
    await guest.says(told).waitFor()
    await serverName(guest).waitFor({ state: 'detached' })
    await guest.page
      .getByTestId('server-row')
      .filter({ hasText: 'Night owls' })
      .waitFor({ state: 'detached' })
    await member(owner, 'Emma').waitFor({ state: 'detached' })
  }
  await putOut('srv.manage.kick', 'srv.manage.kickBtn', 'srv.removedFromServer')
  await join(guest, code)
  await serverName(guest).getByText('Night owls').waitFor()
  await member(owner, 'Emma').waitFor()

  await putOut('srv.manage.ban', 'srv.manage.banBtn', 'srv.youWereBanned')
  await join(guest, code)
  await guest.says('srv.errBanned').waitFor()
  await owner.button('srv.manage.bans').click()
  await owner.button('srv.manage.unban').click()
  await owner.says('srv.manage.bansEmpty').waitFor()
  await guest.button('srv.join').click()
  await serverName(guest).getByText('Night owls').waitFor()
}

/** Each right: the sign of it on screen, and a request that needs it. */
async function rightsHold(context: TestContext): Promise<void> {
  const asReza = requester(context, 'reza')
  const servers = (await asReza<Server[]>('GET /servers/mine')).body
  const studio = servers.find(({ name }) => name.startsWith('استودیو'))
  assert.ok(studio)
  const base = `/servers/${studio.id}`
  const { channels, sections, roles } = (await asReza<ServerDetail>(`GET ${base}`)).body
  const emma = context.service.control.signIn({ user: 'emma' }).user.id
  const someRole = roles.find(({ isDefault }) => !isDefault)?.id
  const requests: [string, unknown?][] = [
    [`POST ${base}/channels`, { name: 'x', type: 'text', sectionId: null }],
    [`PATCH ${base}/channels/${channels[0]?.id}`, { name: 'x' }],
    [`DELETE ${base}/channels/${channels[0]?.id}`],
    [`POST ${base}/sections`, { name: 'x' }],
    [`DELETE ${base}/sections/${sections[0]?.id}`],
    [`PATCH ${base}`, { name: 'x', description: null }],
    [`PATCH ${base}`, { icon: null }],
    [`DELETE ${base}`],
    [`GET ${base}/bans`],
    [`DELETE ${base}/bans/${emma}`],
    [`DELETE ${base}/members/${emma}`],
    [`DELETE ${base}/members/${emma}?ban=1`],
    [`PUT ${base}/members/${emma}/roles/${someRole}`],
    [`PUT ${base}/members/${emma}/timeout`, { seconds: 60 }],
    [`PUT ${base}/members/${emma}/voice`, { mute: true }],
    [`PUT ${base}/members/${emma}/voice`, { deaf: true }],
  ]
  for (const [route, body] of requests) assert.equal((await asReza(route, body)).status, 403, route)

  /** What stands on the screens of a server for somebody. */
  const offered = async (user: string) => {
    const talker = await Talker.signIn(context, user, { lang: 'en', path: '/' })
    await openServers(talker)
    await talker.page.getByTestId('server-row').filter({ hasText: 'استودیو' }).click()
    await talker.button('srv.enterServer').click()
    await talker.page.getByRole('button', { name: 'english-corner' }).waitFor()
    const found: string[] = []
    const note = async (keys: TextKey[], role: 'button' | 'menuitem') => {
      for (const key of keys) {
        const name = talker.text(key)
        if (await talker.page.getByRole(role, { name, exact: true }).count()) found.push(name)
      }
    }
    await note(['channel.new', 'srv.manage.newCategory', 'channel.addNew'], 'button')
    await serverName(talker).click()
    await talker.button('srv.copyInvite').waitFor()
    await note(['srv.manage.settings'], 'button')
    await talker.page.keyboard.press('Escape')
    await talker.button('srv.copyInvite').waitFor({ state: 'detached' })
    await talker.button('srv.manage.members').click()
    await member(talker, 'Emma').waitFor()
    await note(['srv.manage.bans'], 'button')
    await memberMenu(talker, 'Emma')
    await talker.item('abuse.title').waitFor()
    await note(['mod.roles', 'mod.timeout', 'srv.manage.kick', 'srv.manage.ban'], 'menuitem')
    return found
  }
  assert.deepEqual(await offered('reza'), [])
  // The same eyes find all of it where the rights are there.
  assert.equal((await offered('omid')).length, 9)
}

/** The screen that is open, and the one that it covers, both belong to a server that others lose, and then the user. */
async function lostUnderCover(context: TestContext): Promise<void> {
  const asOmid = requester(context, 'omid')
  const emma = await Talker.signIn(context, 'emma', { lang: 'en' })
  await openServers(emma)
  await emma.page.getByTestId('server-row').filter({ hasText: 'استودیو' }).click()
  await emma.button('srv.enterServer').click()
  await emma.button('srv.manage.members').click()
  await member(emma, 'Liam').waitFor()

  const { control } = context.service
  const servers = (await asOmid<Server[]>('GET /servers/mine')).body
  const studio = servers.find(({ name }) => name.startsWith('استودیو'))
  const putOut = (user: string) =>
    asOmid(`DELETE /servers/${studio?.id}/members/${control.signIn({ user }).user.id}`)
  await emma.page.context().setOffline(true)
  control.cutSockets({ user: 'emma' })
  await putOut('liam')
  await emma.page.context().setOffline(false)
  await member(emma, 'Liam').waitFor({ state: 'detached' })

  await putOut('emma')
  await emma.says('srv.removedFromServer').waitFor()
  await emma.page.getByRole('heading', { name: emma.text('srv.serversTitle') }).waitFor()
  await serverName(emma).waitFor({ state: 'detached' })
  assert.equal(await emma.page.getByTestId('server-row').filter({ hasText: 'استودیو' }).count(), 0)
}

/** Each sends what the other left as it was. */
async function editTogether(context: TestContext): Promise<void> {
  const asOmid = requester(context, 'omid')
  const [server] = (await asOmid<Server[]>('GET /servers/mine')).body
  const base = `/servers/${server?.id}`
  const detail = async () => (await asOmid<ServerDetail>(`GET ${base}`)).body
  const channel = (await detail()).channels.find(({ name }) => name === 'english-corner')
  const omid = await Talker.signIn(context, 'omid', { lang: 'en', path: '/' })
  await omid.page.goto(`${context.baseUrl}/server/${server?.id}`)
  await omid.page.getByRole('button', { name: 'english-corner' }).click({ button: 'right' })
  await omid.item('srv.manage.editChannel').click()
  await field(omid, 'srv.manage.channelTopic').fill('No Persian here')
  await asOmid(`PATCH ${base}/channels/${channel?.id}`, { name: 'tea-corner' })
  await omid.button('common.save').click()
  await omid.page.getByText(omid.text('srv.manage.channelSaved')).waitFor()

  await serverName(omid).click()
  await omid.button('srv.manage.settings').click()
  await field(omid, 'srv.manage.description').fill('Rain all day')
  await asOmid(`PATCH ${base}`, { name: 'Rain', description: null })
  await omid.button('common.save').click()
  while ((await detail()).description !== 'Rain all day') await omid.page.waitForTimeout(50)
  const { name, description, channels } = await detail()
  const edited = channels.find(({ id }) => id === channel?.id)
  assert.deepEqual(
    [name, description, edited?.name, edited?.description],
    ['Rain', 'Rain all day', 'tea-corner', 'No Persian here'],
  )
}

/** A form is left while its request runs, and another one opened. */
async function lateAnswer(context: TestContext): Promise<void> {
  const { control } = context.service
  const emma = await Talker.signIn(context, 'emma', { lang: 'en' })
  await openServers(emma)
  control.addFault({ on: 'POST /servers', what: 'hold', times: 1 })
  await emma.button('srv.createOrJoin').click()
  await emma.button('srv.createServer').click()
  await field(emma, 'srv.serverName').fill('Too late')
  await emma.button('srv.createBtn').click()
  await emma.page.keyboard.press('Escape')
  await field(emma, 'srv.serverName').waitFor({ state: 'detached' })

  await emma.button('srv.createOrJoin').click()
  await emma.button('srv.joinByCode').click()
  await field(emma, 'srv.inviteCode').fill('HALF')
  control.releaseHeld()
  await emma.page.getByText(emma.text('srv.created')).waitFor()
  await emma.page.waitForTimeout(500)
  assert.equal(await field(emma, 'srv.inviteCode').inputValue(), 'HALF')
  assert.equal(await serverName(emma).count(), 0)

  await emma.page.keyboard.press('Escape')
  await field(emma, 'srv.inviteCode').waitFor({ state: 'detached' })
  control.addFault({ on: 'POST /servers/:id/join', what: 'hold', times: 1 })
  const discover = emma.button('discover.newChannels')
  const search = emma.page.getByPlaceholder(emma.text('discover.search'))
  await discover.click()
  await emma.button('discover.join').first().click()
  await emma.page.keyboard.press('Escape')
  await search.waitFor({ state: 'detached' })
  await discover.click()
  await emma.button('discover.open').first().waitFor()
  control.releaseHeld()
  await emma.page.getByText(/✅\u2069\s+You joined/).waitFor()
  await emma.page.waitForTimeout(800)
  assert.ok(await search.isVisible())
  assert.equal(await serverName(emma).count(), 0)
}

/** Somebody leaves a server and ends another; the answers come when they write elsewhere, or are back in it. */
async function lateFarewell(context: TestContext): Promise<void> {
  const { control } = context.service
  const emma = await Talker.signIn(context, 'emma', { lang: 'en' })
  const row = (name: string) => emma.page.getByTestId('server-row').filter({ hasText: name })
  await openServers(emma)
  await row('Dice & Tea').click()
  await emma.button('srv.enterServer').click()
  await serverName(emma).click()
  control.addFault({ on: 'DELETE /servers/:id/members/:userId', what: 'hold', times: 1 })
  await emma.button('srv.leave').click()
  await emma.button('srv.leaveBtn').click()
  await emma.button('srv.backToList').click()
  await emma.page.getByRole('tab', { name: emma.text('nav.dms') }).click()
  await emma.row('Liam').click()
  await emma.field.fill('Half a thought')
  control.releaseHeld()
  await emma.page.getByRole('alert').getByText(emma.text('srv.left')).waitFor()
  await emma.page.waitForTimeout(500)
  assert.equal(await emma.field.inputValue(), 'Half a thought')
  await emma.button('common.back').click()

  await makeServer(emma, 'Night owls')
  await serverName(emma).click()
  await emma.button('srv.manage.settings').click()
  control.addFault({ on: 'DELETE /servers/:id', what: 'hold', times: 1 })
  await emma.button('srv.manage.deleteServer').click()
  await emma.button('common.delete').click()
  await emma.page
    .getByRole('button', { name: emma.text('srv.manage.deleteServer'), disabled: true })
    .waitFor()
  await emma.button('common.back').click()
  await emma.button('channel.new').waitFor()
  control.releaseHeld()
  await emma.page.getByRole('heading', { name: emma.text('srv.serversTitle') }).waitFor()
  await row('Night owls').waitFor({ state: 'detached' })
  assert.equal(await row('Dice & Tea').count(), 0)
}

/** Somebody who has looked down a long list searches it. */
async function findsFromTheTop(context: TestContext): Promise<void> {
  const emma = await Talker.signIn(context, 'emma', { lang: 'en', height: 420 })
  await openServers(emma)
  await emma.page.getByTestId('server-row').filter({ hasText: 'شب' }).click()
  await emma.button('srv.enterServer').click()
  await emma.button('srv.manage.members').click()
  await emma.page.getByTestId('member-row').first().waitFor()
  const search = emma.page.getByPlaceholder(emma.text('srv.manage.searchMembers'))
  const firstSeen = () =>
    emma.page.evaluate(
      () => document.elementFromPoint(99, 150)?.closest('[data-testid=member-row]')?.textContent,
    )

  await search.fill('a')
  await emma.page.waitForTimeout(300)
  const wanted = await firstSeen()
  assert.ok(wanted)
  await search.fill('')
  await emma.page.mouse.move(99, 300)
  await emma.page.mouse.wheel(0, 900)
  await emma.page.waitForTimeout(300)
  assert.notEqual(await firstSeen(), wanted)
  await search.fill('a')
  await emma.page.waitForTimeout(300)
  assert.equal(await firstSeen(), wanted)
}

/** The line is bad, and the next search takes its time. */
async function searchesAgain(context: TestContext): Promise<void> {
  const { control } = context.service
  const emma = await Talker.signIn(context, 'emma', { lang: 'en' })
  await openServers(emma)
  const on = 'GET /servers/discover'
  control.addFault({ on, what: 'answer', status: 500, body: {}, times: 1 })
  control.addFault({ on, what: 'hold' })
  await emma.button('discover.newChannels').click()
  await emma.says('srv.loadFailed').waitFor()
  await emma.page.getByPlaceholder(emma.text('discover.search')).fill('dice')
  await emma.says('srv.loadFailed').waitFor({ state: 'detached' })
  control.liftFaults()
  await emma.button('discover.open').waitFor()
}

/** Somebody ticks one role after the other, whose answers take their time. */
async function givesTwoRoles(context: TestContext): Promise<void> {
  const omid = await Talker.signIn(context, 'omid', { lang: 'en' })
  await openServers(omid)
  await omid.page.getByTestId('server-row').filter({ hasText: 'استودیو' }).click()
  await omid.button('srv.enterServer').click()
  await omid.button('srv.manage.members').click()
  await memberMenu(omid, 'Liam')
  await omid.item('mod.roles').click()
  const role = (name: string, checked: boolean) => omid.page.getByRole('checkbox', { name, checked })
  const on = 'PUT /servers/:id/members/:userId/roles/:roleId'
  context.service.control.addFault({ on, what: 'hold', times: 1 })
  await role('Helpers', false).click()
  await role('سازنده', false).click()
  await role('سازنده', true).waitFor()
  context.service.control.releaseHeld()
  await role('Helpers', true).waitFor()
}

export const tests: BrowserTest[] = [
  {
    name: 'a server from its making to a lifted ban, in Persian',
    isLong: true,
    run: (c) => lifeOfAServer(c, 'fa'),
  },
  {
    name: 'a server from its making to a lifted ban, in English',
    isLong: true,
    run: (c) => lifeOfAServer(c, 'en'),
  },
  { name: 'who lacks a right neither sees its buttons nor gets through without them', run: rightsHold },
  { name: 'a search for servers that runs is not said to have failed', run: searchesAgain },
  { name: 'a role that is ticked while another is being given is given, too', run: givesTwoRoles },
  { name: 'a search in a list that was scrolled shows its first finding', run: findsFromTheTop },
  { name: 'two people who edit one server keep the changes of both', run: editTogether },
  { name: 'the late answer to what was left touches nothing that is opened later', run: lateAnswer },
  { name: 'losing a server leads home from every screen of it, and says why', run: lostUnderCover },
  { name: 'a late farewell to a server leads home from its own screens only', run: lateFarewell },
]
