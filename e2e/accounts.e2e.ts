import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { PASSWORD } from '../service/seed/people'
import type { BrowserTest, TestContext } from './harness'
import { Talker } from './talker'

const english = { lang: 'en' } as const

/** Everything that the page's storage holds, as text. */
async function stored(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const found: unknown[] = [{ ...localStorage }, { ...sessionStorage }, document.cookie]
    for (const { name = '' } of await indexedDB.databases()) {
      const open = indexedDB.open(name)
      await new Promise((resolve) => (open.onsuccess = resolve))
      for (const table of open.result.objectStoreNames) {
        const all = open.result.transaction(table).objectStore(table).getAll()
        await new Promise((resolve) => (all.onsuccess = resolve))
        found.push(all.result)
      }
    }
    const decoder = new TextDecoder('latin1')
    return JSON.stringify(found, (_key, value: unknown) =>
      value instanceof ArrayBuffer || ArrayBuffer.isView(value) ? decoder.decode(value) : value,
    )
  })
}

async function staysSignedIn(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  const storage = await stored(sara.page)
  assert.match(storage, /"iv"/, 'nothing sealed was found')
  assert.doesNotMatch(storage, /tavik\.ey/, 'a token lies in the clear')
  await sara.page.reload()
  await sara.searchField.waitFor()
}

async function openAccounts(user: Talker, page = user.page): Promise<void> {
  await page.getByRole('tab', { name: user.text('nav.me') }).hover()
  // Held until it is heard: a busy page takes a short hold for a tap.
  await page.mouse.down()
  await page.getByText(user.text('accounts.title'), { exact: true }).waitFor()
  await page.mouse.up()
}

export async function addAccount(user: Talker, username: string): Promise<void> {
  await openAccounts(user)
  await user.button('accounts.add').click()
  await user.button('login.submit').waitFor()
  await user.page.getByTestId('switch-cover').waitFor({ state: 'detached' })
  await user.page.getByLabel(user.text('auth.identifier'), { exact: true }).fill(username)
  await user.page.getByLabel(user.text('login.password'), { exact: true }).fill(PASSWORD)
  await user.button('login.submit').click()
  await user.searchField.waitFor()
}

async function holdsFive(context: TestContext): Promise<void> {
  const user = await Talker.signIn(context, 'sara', english)
  for (const username of ['omid', 'mina', 'reza', 'emma']) await addAccount(user, username)

  await openAccounts(user)
  await user.button('accounts.add').click()
  await user.page.getByText(user.text('accounts.full', { n: '5' })).waitFor()

  await openAccounts(user)
  await user.page
    .getByRole('button', { name: /^Switch to/ })
    .first()
    .click()
  const cover = user.page.getByTestId('switch-cover')
  await cover.waitFor()
  await cover.waitFor({ state: 'detached' })
  await user.page.getByTestId('chat-row').filter({ hasText: 'Game night' }).waitFor()
}

async function sharesAccounts(context: TestContext): Promise<void> {
  const user = await Talker.signIn(context, 'sara', { ...english, reducedMotion: true })
  const other = await user.page.context().newPage()
  await other.goto(context.baseUrl)
  await other.getByTestId('chat-row').first().waitFor()

  await addAccount(user, 'emma')
  // The other window saves what it hears of its own account, and must not save away the new one.
  context.service.control.send({ user: 'sara', event: 'account:username', payload: { username: 'sara2' } })
  await openAccounts(user, other)
  await other.getByText('@sara2', { exact: true }).waitFor()
  await user.page.reload()
  await openAccounts(user)
  await user.page
    .getByRole('button', { name: user.text('accounts.current') })
    .getByText('@emma', { exact: true })
    .waitFor()

  for (const _account of ['emma', 'sara']) {
    await user.page.goto(`${context.baseUrl}/settings`)
    await user.button('settings.logout').click()
    await user.page.waitForURL((url) => url.pathname !== '/settings')
  }
  await other.getByLabel(user.text('auth.identifier'), { exact: true }).waitFor()
}

/** Both ask with the old token, which ends with the first answer. */
async function renewsInTwoWindows(context: TestContext): Promise<void> {
  const { control } = context.service
  control.setOptions({ tokenAgeMs: 8 * 86_400_000 })
  const user = await Talker.signIn(context, 'sara')
  const other = await user.page.context().newPage()
  await other.goto(context.baseUrl)
  await other.getByTestId('chat-row').first().waitFor()
  control.setOptions({ keepsFormerToken: false })
  for (let round = 0; round < 3; round += 1) {
    await Promise.all([user.page.reload(), other.reload()])
    await Promise.all([user.page, other].map((page) => page.getByTestId('chat-row').first().waitFor()))
    await user.page.waitForTimeout(1500)
    for (const page of [user.page, other]) {
      assert.equal(
        await page.getByTestId('chat-row').first().isVisible(),
        true,
        `signed out in round ${round}`,
      )
    }
  }
}

/** On a slow line the name is saved for the one whose it is. */
async function savesAndLeaves(context: TestContext): Promise<void> {
  const { control } = context.service
  const user = await Talker.signIn(context, 'sara', { ...english, reducedMotion: true })
  await addAccount(user, 'emma')
  await user.page.goto(`${context.baseUrl}/settings`)
  await user.button('settings.profileAccount').click()
  await user.page.getByLabel(user.text('profile.displayName'), { exact: true }).fill('Emma the Great')
  control.addFault({ on: 'GET /auth/me', what: 'hold', times: 1 })
  await user.button('common.save').click()
  await user.button('common.back').click()
  await user.page.getByRole('button', { name: /^Switch to/ }).click()
  await user.searchField.waitFor()
  control.liftFaults()
  await openAccounts(user)
  await user.page.getByRole('button', { name: 'Switch to Emma the Great' }).waitFor()
  const { displayName } = control.signIn({ user: 'emma' }).user
  assert.equal(displayName, 'Emma the Great')
}

/** A browser has six places for requests: those of the account that was left would keep the next one waiting. */
async function leavesAnswersBehind(context: TestContext): Promise<void> {
  const { control } = context.service
  const user = await Talker.signIn(context, 'sara', { ...english, reducedMotion: true })
  await addAccount(user, 'emma')
  const first = ['/contacts', '/contacts/sync', '/friends/nicknames', '/chats', '/servers/mine', '/auth/me']
  for (const path of first) control.addFault({ on: `GET ${path}`, what: 'hold', times: 1 })
  await user.page.reload()
  await openAccounts(user)
  await user.page.getByRole('button', { name: /^Switch to/ }).click()
  await user.row('Game night').waitFor({ timeout: 15_000 })
}

async function changesLanguage(context: TestContext): Promise<void> {
  const emma = await Talker.signIn(context, 'emma', english)
  await emma.page.getByRole('tab', { name: emma.text('nav.me') }).click()
  await emma.button('me.settings').first().click()
  await emma.page.getByRole('button', { name: /^Language/ }).click()
  const by = { name: 'Mina' }
  const timeout = { serverId: 1, until: '2099-01-01 00:00:00', by }
  context.service.control.send({ user: 'emma', event: 'server:timeout', payload: timeout })
  const toast = emma.page.getByRole('alert').filter({ hasText: by.name })
  await toast.waitFor()
  await emma.page.getByRole('radio', { name: 'فارسی' }).click()
  await emma.page.getByRole('heading', { name: 'تنظیمات' }).waitFor()
  assert.equal(await toast.isVisible(), true)
  await emma.page.reload()
  await emma.page.getByRole('heading', { name: 'تنظیمات' }).waitFor()
}

async function stopsAtGates(context: TestContext): Promise<void> {
  const { control } = context.service
  const omid = await Talker.signIn(context, 'omid')
  const gates = [
    [{ mustChangePassword: true }, 'account.mustChangeTitle'],
    [{ awaitingApproval: true, abroadStatus: 'pending' }, 'account.pendingTitle'],
    [{ needsContact: true }, 'account.title'],
  ] as const
  for (const [fields, title] of gates) {
    control.setUser({ user: 'omid', fields })
    await omid.says(title).last().waitFor()
    control.setUser({
      user: 'omid',
      fields: { mustChangePassword: false, awaitingApproval: false, abroadStatus: null, needsContact: false },
    })
    await omid.page.reload()
    await omid.searchField.waitFor()
  }
}

async function losesOneAccount(context: TestContext): Promise<void> {
  const user = await Talker.signIn(context, 'sara', english)
  await addAccount(user, 'emma')
  context.service.control.ban({ user: 'emma' })
  await user.says('session.banned').waitFor()
  await user.page.getByTestId('switch-cover').waitFor({ state: 'detached' })
  await openAccounts(user)
  await user.page
    .getByRole('button', { name: user.text('accounts.current') })
    .getByText('@sara')
    .waitFor()
  assert.equal(await user.page.getByText('@emma').count(), 0)
}

async function comesBack(context: TestContext): Promise<void> {
  const { control } = context.service
  const sara = await Talker.signIn(context, 'sara')
  control.refuseHandshakes({ times: 2, message: 'busy' })
  control.cutSockets({ user: 'sara' })
  await sara.page.getByPlaceholder(sara.text('status.connecting')).waitFor()
  await sara.searchField.waitFor()
}

/** Whatever the service sends, no screen breaks: an uncaught error would fail the test. */
async function survivesNonsense(context: TestContext): Promise<void> {
  const { control } = context.service
  const sara = await Talker.signIn(context, 'sara')
  const events = [
    'no:such',
    'message:new',
    'message:edited',
    'user:status',
    'account:username',
    'mute:changed',
  ]
  for (const event of [
    ...events,
    'typing:start',
    'server:changed',
    'badges:defs',
    'shop:worn',
    'group:updated',
  ])
    for (const payload of [null, '<html>', 7, [], {}, { conversationId: 'x', message: 1, userId: {} }])
      control.send({ user: 'sara', event, payload })
  await sara.searchField.fill('liam')
  await sara.page.getByTestId('found-user').waitFor()

  // What the service says of the user is kept, and would break every later start.
  const { id } = control.signIn({ user: 'sara' }).user
  const body = { id, username: {}, displayName: [], avatar: 5, status: null, phone: {} }
  control.addFault({ on: 'GET /auth/me', what: 'answer', status: 200, body, times: 1 })
  for (let start = 0; start < 2; start += 1) {
    await sara.page.reload()
    await sara.page.getByTestId('chat-row').first().waitFor()
  }
  await openAccounts(sara)
  await sara.page.getByText('@sara', { exact: true }).waitFor()
}

export const tests: BrowserTest[] = [
  { name: 'stays signed in over a reload, its token hidden', run: staysSignedIn },
  { name: 'holds five accounts and refuses the sixth', run: holdsFive },
  { name: 'shares its accounts with another window', run: sharesAccounts },
  { name: 'stays signed in when two windows renew the token at once', run: renewsInTwoWindows },
  { name: 'saves a profile though the account is changed meanwhile', run: savesAndLeaves },
  { name: 'changes the account without waiting for answers to the one before', run: leavesAnswersBehind },
  { name: 'changes its language under a toast, and keeps it', run: changesLanguage },
  { name: 'stops at each gate until it is lifted', run: stopsAtGates },
  { name: 'goes on with another account when one is banned', run: losesOneAccount },
  { name: 'says that it connects, and comes back by itself', run: comesBack },
  { name: 'survives nonsense from the service', run: survivesNonsense },
]
