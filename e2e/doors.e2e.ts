import assert from 'node:assert/strict'
import type { BrowserTest, TestContext } from './harness'
import { Visitor } from './visitor'

const FIRST_PASSWORD = 'sabz-abi-7'
const NEW_PASSWORD = 'zard-sorkh-9'

/** What a new person picks in each calendar. */
const PEOPLE = {
  fa: { number: '۰۹۱۲ ۷۰۰ ۰۰۰۱', phone: '+989127000001', born: ['۱۳۷۵', 'مهر', '۹'], iso: '1996-09-30' },
  en: {
    number: '0912 700 0002',
    phone: '+989127000002',
    born: ['1996', 'September', '30'],
    iso: '1996-09-30',
  },
} as const

async function showLowestRow(menu: Element): Promise<void> {
  const rows = [...menu.querySelectorAll('[role=menuitem]')]
  const [lowest] = rows.sort((a, b) => b.getBoundingClientRect().top - a.getBoundingClientRect().top)
  lowest?.scrollIntoView()
  for (let frame = 0; frame < 3; frame += 1) await new Promise(requestAnimationFrame)
}

async function pickBirthDate(visitor: Visitor, picks: readonly [string, string, string]): Promise<void> {
  for (const [place, part] of (['auth.birthYear', 'auth.birthMonth', 'auth.birthDay'] as const).entries()) {
    await visitor.press(part)
    const menu = visitor.page.getByRole('menu', { name: visitor.text(part) })
    const pick = menu.getByRole('menuitem', { name: picks[place], exact: true })
    await menu.getByRole('menuitem').first().waitFor()
    // A long menu draws only the rows that are near.
    while (!(await pick.count())) await menu.evaluate(showLowestRow)
    await pick.click()
  }
}

/** The whole way of one person: in, out, in again without the password, away, and back. */
async function comesAndGoes(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const { control } = context.service
  const { number, phone, born, iso } = PEOPLE[lang]
  const username = `negar_${lang}`
  control.setOptions({ sms: true, demoCode: null, codeWaitS: 0 })
  const visitor = await Visitor.come(context, { lang }, 'auth.phoneTitle')
  async function typeCode(): Promise<void> {
    await visitor.field('auth.codeLength').waitFor()
    await visitor.field('auth.codeLength').fill(control.lastCode({ phone }) ?? 'no code was sent')
  }

  await visitor.field('auth.phone').fill(number)
  await visitor.press('auth.sendCode')
  await typeCode()
  await visitor.press('auth.choiceNew')
  await visitor.field('auth.yourName').fill('نگار')
  await visitor.field('auth.username').fill(username.toUpperCase())
  await visitor.field('auth.password').fill(FIRST_PASSWORD)
  await visitor.press('auth.createBtn')
  await visitor.sees('auth.birthNeeded')
  await pickBirthDate(visitor, born)
  await visitor.press('auth.createBtn')
  await visitor.isIn()
  const sent = Object(control.log({ name: 'POST /auth/register' }).at(-1)?.body)
  assert.deepEqual([sent.username, sent.displayName, sent.birthDate], [username, 'نگار', iso])

  await visitor.page.goto(`${context.baseUrl}/settings`)
  await visitor.press('settings.logout')
  await visitor.sees('auth.phoneTitle')
  await visitor.press('auth.withPassword')
  await visitor.press('auth.forgotPassword')
  await visitor.field('auth.identifier').fill(username)
  await visitor.press('auth.sendCode')
  await typeCode()
  await visitor.field('auth.password').fill(NEW_PASSWORD)
  await visitor.press('auth.newPassSave')
  await visitor.isIn()

  await visitor.page.goto(`${context.baseUrl}/account-removal?mode=delete`)
  await visitor.page.getByPlaceholder(username, { exact: true }).fill(`@${username}`)
  await visitor.field('account.currentPassword').fill(FIRST_PASSWORD)
  await visitor.press('removal.deleteConfirm')
  await visitor.sees('auth.err.wrong_password')
  await visitor.field('account.currentPassword').fill(NEW_PASSWORD)
  await visitor.press('removal.deleteConfirm')
  await visitor.sees('auth.phoneTitle')

  control.moveClock({ ms: 13 * 24 * 3_600_000 })
  await visitor.field('auth.phone').fill(number)
  await visitor.press('auth.sendCode')
  await typeCode()
  await visitor.press('comeBack.restore')
  await visitor.isIn()
}

/** Each wrong turn is told where it was taken, and leaves what was typed. */
async function takesWrongTurns(context: TestContext): Promise<void> {
  const { control } = context.service
  const signup = { limit: 100, remaining: 1, invitesOnly: false }
  control.setOptions({ sms: true, signup })
  const visitor = await Visitor.come(context, { lang: 'en', width: 320, height: 640 }, 'auth.phoneTitle')
  const confirm = async () => {
    await visitor.press('auth.sendCode')
    await visitor.field('auth.codeLength').fill('123 456')
    await visitor.sees('auth.choiceTitle')
  }
  await visitor.field('auth.phone').fill('021 8888 7777')
  await visitor.field('auth.phone').press('Enter')
  await visitor.sees('auth.phoneInvalid')
  await visitor.page.keyboard.press('ControlOrMeta+a')
  await visitor.page.keyboard.type('+98 912 700 0003')
  await visitor.press('auth.sendCode')
  // The code is on its way already, and no second one is sent so soon.
  await visitor.press('auth.editPhone')
  await visitor.press('auth.sendCode')
  await visitor.field('auth.codeLength').waitFor()
  await visitor.page.reload()
  await visitor.field('auth.phone').fill('+98 912 700 0003')
  await confirm()

  await visitor.press('auth.choiceHave')
  await visitor.field('auth.identifier').fill('0912 345 6789')
  await visitor.field('login.password').fill('wrong')
  await visitor.press('auth.linkBtn')
  await visitor.sees('auth.linkWrongNumber')
  await visitor.press('common.back')

  await visitor.press('auth.choiceNew')
  await visitor.field('auth.username').fill('sara')
  await visitor.sees('auth.err.username_taken')
  await visitor.field('auth.username').fill('negar')
  await visitor.field('auth.password').fill(FIRST_PASSWORD)
  await pickBirthDate(visitor, PEOPLE.en.born)
  // Opened again, the years are not gone through from the first.
  await visitor.page.getByRole('button', { name: /^Year/ }).click()
  await visitor.page.getByRole('menuitem', { name: '1996' }).click()
  // The last open place goes to somebody else, and then the confirmation runs out.
  control.setOptions({ signup: { ...signup, remaining: 0 } })
  await visitor.press('auth.createBtn')
  await visitor.sees('auth.newNeedsInvite')
  control.setOptions({ signup: null })
  await visitor.press('auth.editPhone')
  assert.equal(await visitor.field('auth.phone').inputValue(), '+98 912 700 0003')
  control.moveClock({ ms: 60_000 })
  await confirm()
  await visitor.press('auth.choiceNew')
  assert.equal(await visitor.field('auth.username').inputValue(), 'negar')
  control.moveClock({ ms: 11 * 60_000 })
  await visitor.press('auth.createBtn')
  await visitor.sees('auth.linkExpired')
  await confirm()
  await visitor.press('auth.choiceNew')
  await visitor.press('auth.createBtn')
  await visitor.isIn()
}

async function signsUpWithoutTexts(context: TestContext): Promise<void> {
  const visitor = await Visitor.come(context)
  const { keyboard } = visitor.page
  await visitor.page.getByText(visitor.text('auth.registerLink'), { exact: true }).press('Enter')
  await visitor.field('auth.username').waitFor()
  for (const text of ['Negar', 'negar', FIRST_PASSWORD]) {
    await keyboard.type(text)
    await keyboard.press('Enter')
  }
  await pickBirthDate(visitor, PEOPLE.fa.born)
  await visitor.loseAnswer('/auth/register')
  await visitor.press('auth.createBtn')
  await visitor.sees('error.network')
  await visitor.press('auth.createBtn')
  await visitor.isIn()
}

/** Texts can be sent by now, and the service wants a number first. */
async function isAskedForANumber(context: TestContext): Promise<void> {
  const { control } = context.service
  const visitor = await Visitor.come(context, { lang: 'en' })
  await visitor.page.getByText(visitor.text('auth.registerLink'), { exact: true }).click()
  await visitor.field('auth.username').fill('negar')
  await visitor.field('auth.password').fill(FIRST_PASSWORD)
  await pickBirthDate(visitor, PEOPLE.en.born)
  control.setOptions({ sms: true, phoneSignupRequired: true })
  await visitor.press('auth.createBtn')
  await visitor.field('auth.phone').fill(PEOPLE.en.number)
  await visitor.press('auth.sendCode')
  await visitor.field('auth.codeLength').fill('123456')
  await visitor.press('auth.choiceNew')
  await visitor.press('auth.createBtn')
  await visitor.isIn()
}

/** The screen was opened before there was a line. */
async function learnsLateOfTexts(context: TestContext): Promise<void> {
  const { control } = context.service
  control.setOptions({ sms: true })
  control.addFault({ on: 'GET /auth/options', what: 'answer', status: 503, body: {}, times: 2 })
  const visitor = await Visitor.come(context)
  await visitor.page.getByText(visitor.text('auth.registerLink'), { exact: true }).click()
  await visitor.sees('auth.phoneTitleRegister')
}

async function reportsAndBlocks(context: TestContext): Promise<void> {
  const { control } = context.service
  const visitor = await Visitor.come(context, { lang: 'en' })
  await visitor.enter('sara')
  await visitor.isIn()
  const liam = control.signIn({ user: 'liam' }).user
  await visitor.page.goto(
    `${context.baseUrl}/abuse-report?kind=user&userId=${liam.id}&name=Liam&username=liam`,
  )
  await visitor.press('abuse.reason.spam')
  await visitor.field('abuse.notePh').fill('x'.repeat(600))
  control.addFault({ on: 'POST /reports', what: 'answer', status: 400, body: { code: 'own' }, times: 1 })
  await visitor.press('abuse.send')
  await visitor.sees('abuse.cantReport')
  await visitor.press('abuse.send')
  await visitor.sees('abuse.sent')
  const sent = control.log({ name: 'POST /reports' }).at(-1)?.body
  assert.deepEqual(sent, { kind: 'user', userId: liam.id, reason: 'spam', note: 'x'.repeat(500) })
  await visitor.page.getByRole('button', { name: /^Block/ }).click()
  await visitor.isIn()
  assert.equal(control.log({ name: 'POST /users/block/:id' }).length, 1)
}

async function remindsOfTheNumber(context: TestContext): Promise<void> {
  const { control } = context.service
  control.setOptions({
    release: { version: '9.1.0', versionCode: 99_999, apk: '/desktop/android/tavik.apk', play: false },
  })
  const visitor = await Visitor.come(context, { lang: 'en' })
  control.setOptions({ sms: true })
  await visitor.enter('yalda')
  await visitor.sees('account.graceTitle')
  await visitor.press('common.later')
  await visitor.isIn()
  while (!control.log({ name: 'GET /app/android' }).length) await visitor.page.waitForTimeout(50)
  await visitor.page.waitForTimeout(300)
  assert.equal(await visitor.page.getByText(visitor.text('settings.updateTitle')).count(), 0)
  await visitor.page.getByRole('tab', { name: visitor.text('nav.me') }).click()
  await visitor.page.waitForURL('**/me')
  await visitor.page.goBack()
  await visitor.sees('settings.updateTitle')
  await visitor.press('settings.updateLater')
  await visitor.page.getByText(visitor.text('settings.updateTitle')).waitFor({ state: 'detached' })

  await visitor.page.reload()
  await visitor.field('account.phone').fill('0912 555 4433')
  await visitor.field('account.currentPassword').fill('baran2025')
  await visitor.press('account.sendCode')
  await visitor.field('auth.codeLength').fill('123456')
  await visitor.page.getByText(visitor.text('account.graceTitle')).waitFor({ state: 'detached' })
  assert.equal(control.log({ name: 'POST /auth/contact/verify' }).length, 1)
}

export const tests: BrowserTest[] = [
  { name: 'a person comes, goes and comes back, in Persian', run: (context) => comesAndGoes(context, 'fa') },
  { name: 'a person comes, goes and comes back, in English', run: (context) => comesAndGoes(context, 'en') },
  { name: 'tells each refusal of a sign-up, and keeps what was typed', run: takesWrongTurns },
  { name: 'signs up where no codes can be texted', run: signsUpWithoutTexts },
  { name: 'keeps a sign-up that is asked for a number in the end', run: isAskedForANumber },
  { name: 'signs up by number though the line was missing at first', run: learnsLateOfTexts },
  { name: 'reports a person and blocks them', run: reportsAndBlocks },
  { name: 'reminds of the missing number, and offers a new version', run: remindsOfTheNumber },
]
