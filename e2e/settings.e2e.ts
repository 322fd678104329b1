import assert from 'node:assert/strict'
import { PASSWORD } from '../service/seed/people'
import { drawPng } from '../service/seed/png'
import type { TextKey } from '../src/i18n/textTables'
import { type BrowserTest, inBoth, type TestContext } from './harness'
import { Visitor } from './visitor'

type Lang = 'fa' | 'en'

async function signIn(context: TestContext, lang: Lang, name = 'sara'): Promise<Visitor> {
  const visitor = await Visitor.come(context, { lang })
  await visitor.enter(name)
  await visitor.isIn()
  return visitor
}

const open = (visitor: Visitor, path: string) => visitor.page.goto(new URL(path, visitor.page.url()).href)

const choice = (visitor: Visitor, key: TextKey) =>
  visitor.page.getByRole('radio', { name: visitor.text(key) }).first()

const isChosen = (visitor: Visitor, key: TextKey) =>
  visitor.page
    .getByRole('radio', { name: visitor.text(key), checked: true })
    .first()
    .waitFor()

/** What is chosen stands at once, outlives a restart, and goes back when the service refuses it. */
async function choose(context: TestContext, lang: Lang): Promise<void> {
  const { control } = context.service
  const sara = await signIn(context, lang)
  await open(sara, '/settings-appearance')
  await choice(sara, 'settings.scaleLarger').click()
  await isChosen(sara, 'settings.scaleLarger')
  await sara.page.waitForTimeout(600)
  await sara.page.reload()
  await isChosen(sara, 'settings.scaleLarger')

  control.addFault({ on: 'GET /users/blocked/list', what: 'answer', status: 500, body: {}, times: 1 })
  await open(sara, '/settings-privacy')
  await sara.press('common.retry')
  await sara.sees('sec.blockedEmpty')
  await choice(sara, 'sec.nobody').click()
  await isChosen(sara, 'sec.nobody')
  await sara.page.reload()
  await isChosen(sara, 'sec.nobody')
  control.addFault({ on: 'PUT /auth/profile', what: 'answer', status: 500, body: {} })
  await choice(sara, 'sec.everyone').click()
  await sara.sees('settings.error')
  await isChosen(sara, 'sec.nobody')
}

const codeOfSara = ({ service }: TestContext) => service.control.authenticatorCode({ user: 'sara' }) ?? ''

const openTwoFactor = (sara: Visitor) =>
  sara.page.getByRole('button', { name: sara.text('twofa.title') }).click()

/** Up to the press that turns it on. */
async function setUpAuthenticator(context: TestContext, sara: Visitor): Promise<void> {
  await open(sara, '/settings-privacy')
  await openTwoFactor(sara)
  await sara.press('twofa.turnOn')
  const password = sara.field('twofa.password')
  await password.or(sara.field('twofa.code')).waitFor()
  if (await password.isVisible()) {
    await password.fill(PASSWORD)
    await sara.press('twofa.continue')
  }
  // The service has a code to tell once the key is there.
  await sara.field('twofa.code').waitFor()
  await sara.field('twofa.code').fill(codeOfSara(context))
}

/** With an ordinary authenticator: on, used to sign in, and off by a recovery code. */
async function useAuthenticator(context: TestContext, lang: Lang): Promise<void> {
  const { control } = context.service
  const sara = await signIn(context, lang)
  await setUpAuthenticator(context, sara)
  // The key has run out meanwhile.
  control.moveClock({ ms: 11 * 60_000 })
  await sara.press('twofa.turnOn')
  await sara.field('twofa.password').fill(PASSWORD)
  await sara.press('twofa.continue')
  await sara.sees('twofa.setupExpired')
  await sara.field('twofa.code').fill(codeOfSara(context))
  await sara.press('twofa.turnOn')
  // The browser has one clipboard for all tests.
  await sara.page.evaluate(() => {
    navigator.clipboard.writeText = async (text) => void (document.body.dataset.copied = text)
  })
  await sara.press('twofa.copyCodes')
  const copied = await sara.page.locator('body[data-copied]').getAttribute('data-copied')
  const [recovery = ''] = copied?.split('\n') ?? []
  await sara.press('twofa.codesSaved')
  await sara.sees('twofa.isOn')

  await open(sara, '/settings')
  await sara.press('settings.logout')
  await sara.enter('sara')
  control.moveClock({ ms: 30_000 })
  await sara.field('auth.codeLength').fill(codeOfSara(context))
  await sara.isIn()

  await open(sara, '/two-factor')
  await sara.press('twofa.turnOff')
  await sara.field('twofa.password').fill(PASSWORD)
  await sara.press('twofa.useRecovery')
  await sara.field('twofa.recoveryCode').fill(recovery)
  await sara.press('twofa.turnOff')
  await sara.sees('twofa.isOff')
}

/** It is on, but nobody has seen the recovery codes. */
async function losesTheCodes(context: TestContext, lang: Lang): Promise<void> {
  const sara = await signIn(context, lang)
  await setUpAuthenticator(context, sara)
  await sara.loseAnswer('/auth/2fa/enable')
  await sara.press('twofa.turnOn')
  await sara.sees('twofa.recoveryIntro')
  await sara.field('twofa.code').fill(codeOfSara(context))
  await sara.loseAnswer('/auth/2fa/recovery-codes')
  await sara.press('twofa.newCodes')
  await sara.sees('twofa.failed')
  await sara.press('common.back')
  await sara.press('common.back')
  await openTwoFactor(sara)
  await sara.field('twofa.code').fill(codeOfSara(context))
  await sara.press('twofa.newCodes')
  await sara.sees('twofa.codesTitle')
}

async function endOtherDevice(context: TestContext, lang: Lang): Promise<void> {
  const [here, there] = await Promise.all([signIn(context, lang), signIn(context, lang)])
  await open(here, '/devices')
  await here.press('devices.end')
  await here.page
    .getByRole('dialog')
    .getByRole('button', { name: here.text('devices.end') })
    .click()
  await there.button('login.submit').waitFor()
  await here.sees('devices.none')
}

/** Nothing typed is lost without a question, and what is saved shows everywhere. */
async function editProfile(context: TestContext, lang: Lang): Promise<void> {
  const sara = await signIn(context, lang)
  await open(sara, '/settings')
  await sara.press('settings.profileAccount')
  await sara.field('profile.displayName').fill('Sara M.')
  const about = sara.field('profile.aboutMe')
  await about.fill('I walk\n'.repeat(9))
  assert.equal(
    await about.evaluate((field) => field.scrollHeight - field.clientHeight),
    0,
    'lines are hidden',
  )
  await sara.press('common.back')
  await sara.press('profile.keepEditing')
  await sara.press('common.save')
  await sara.page.getByRole('alert').getByText(sara.text('profile.saved')).waitFor()
  const choosing = sara.page.waitForEvent('filechooser')
  await sara.press('profile.changeAvatar')
  const buffer = drawPng(300, 200, (x, y) => [120, x * 255, y * 255])
  await (await choosing).setFiles({ name: 'me.png', mimeType: 'image/png', buffer })
  await sara.page.getByRole('alert').getByText(sara.text('profile.avatarChanged')).waitFor()
  await sara.press('common.back')
  await sara.page.getByText('Sara M.').first().waitFor()

  await sara.press('report.title')
  await sara.field('report.bugLabel').fill('😀 too short')
  await sara.field('report.bugLabel').fill('The list jumps when I scroll')
  await sara.press('report.send')
  await sara.press('report.seeMine')
  await sara.page.getByText('The list jumps when I scroll').waitFor()
  const sent = Object(context.service.control.log({ name: 'POST /feedback' }).at(-1)?.body)
  assert.equal(sent.page, 'settings')
}

/** The password is a new one, though the app could not tell. */
async function losesTheAnswer(context: TestContext): Promise<void> {
  const sara = await signIn(context, 'en')
  await open(sara, '/profile')
  await sara.field('account.currentPassword').fill(PASSWORD)
  for (const key of ['profile.newPassword', 'profile.confirmPassword'] as const)
    await sara.field(key).fill('rainy-2027')
  await sara.loseAnswer('/auth/profile')
  await sara.page.keyboard.press('Enter')
  await sara.sees('profile.saveError')
  await sara.press('profile.changePassword')
  await sara.sees('profile.passwordMaybeSaved')
}

/** Behind a Persian word the groups of a number would change places. */
async function readsANumber(context: TestContext): Promise<void> {
  context.service.control.setUser({ user: 'sara', fields: { bio: 'شماره: +98 912 345 6789' } })
  const sara = await signIn(context, 'fa')
  await open(sara, '/me')
  const lefts = await sara.page.getByText('345').evaluate((element) => {
    const words = element.firstChild!
    return ['98', '912', '345', '6789'].map((group) => {
      const range = document.createRange()
      range.setStart(words, words.textContent!.indexOf(group))
      range.setEnd(words, range.startOffset + 1)
      return range.getBoundingClientRect().left
    })
  })
  assert.deepEqual(
    lefts,
    lefts.toSorted((a, b) => a - b),
  )
}

export const tests: BrowserTest[] = [
  ...inBoth('settings stand at once and go back when refused', choose),
  ...inBoth('two-step sign-in is turned on, used and turned off', useAuthenticator),
  ...inBoth('recovery codes that were lost on their way are made anew', losesTheCodes),
  ...inBoth('another device is signed out', endOtherDevice),
  ...inBoth('the profile is edited, and a report is sent', editProfile),
  { name: 'a new password whose answer was lost is not called wrong', run: losesTheAnswer },
  { name: 'a phone number in a Persian text stays in order', run: readsANumber },
]
