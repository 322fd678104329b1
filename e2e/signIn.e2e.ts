import assert from 'node:assert/strict'
import { PASSWORD } from '../service/seed/people'
import { type BrowserTest, inBoth, type TestContext } from './harness'
import { Visitor } from './visitor'

async function isRefused(context: TestContext): Promise<void> {
  const { control } = context.service
  const visitor = await Visitor.come(context, { lang: 'en' })
  await visitor.enter('   ')
  await visitor.sees('login.required')
  assert.equal(control.log({ name: 'POST /auth/login' }).length, 0)

  await visitor.enter('sara', 'wrong')
  await visitor.sees('auth.err.badLogin')
  control.setOptions({ wrongPasswordsAllowed: 1 })
  await visitor.enter('sara')
  await visitor.sees('auth.err.login_locked_new_devices')
  control.setOptions({ wrongPasswordsAllowed: 10 })
  await visitor.page.context().setOffline(true)
  await visitor.enter('sara')
  await visitor.sees('error.network')
  await visitor.page.context().setOffline(false)
  await visitor.press('login.submit')
  await visitor.isIn()
}

async function showsTheSecondFactor(context: TestContext): Promise<void> {
  const { control } = context.service
  const visitor = await Visitor.come(context, { lang: 'en' })
  await visitor.enter('parisa')
  await visitor.field('auth.codeLength').fill('12 34 5x')
  await visitor.field('auth.codeLength').fill('000-000')
  await visitor.sees('auth.err.two_factor_wrong')
  await visitor.press('comeBack.notNow')
  assert.equal(await visitor.field('auth.identifier').inputValue(), 'parisa')

  await visitor.press('login.submit')
  await visitor.field('auth.codeLength').fill(control.authenticatorCode({ user: 'parisa' }) ?? '')
  await visitor.isIn()
  assert.equal(control.log({ name: 'POST /auth/2fa/login' }).length, 2)
}

async function usesARecoveryCode(context: TestContext): Promise<void> {
  const visitor = await Visitor.come(context)
  await visitor.enter('parisa')
  await visitor.press('twofa.useRecovery')
  await visitor.field('twofa.recoveryLabel').fill('KHANE ABRHA')
  await visitor.press('twofa.loginVerify')
  await visitor.isIn()
}

/** The second click of a pair would hit what the first one has brought. */
async function clicksTwice(context: TestContext): Promise<void> {
  context.service.control.setOptions({ sms: true })
  const visitor = await Visitor.come(context, { lang: 'en' }, 'auth.phoneTitle')
  await visitor.page.getByText(visitor.text('auth.registerLink'), { exact: true }).dblclick()
  await visitor.sees('auth.phoneTitleRegister')
  await visitor.button('auth.withPassword').dblclick()
  await visitor.enter('parisa')
  await visitor.button('twofa.useRecovery').dblclick()
  await visitor.field('twofa.recoveryLabel').waitFor()
}

async function comesBack(context: TestContext): Promise<void> {
  const visitor = await Visitor.come(context)
  await visitor.enter('shirin')
  await visitor.sees('comeBack.restoreTitle')
  await visitor.press('comeBack.notNow')
  await visitor.enter('arash')
  await visitor.press('comeBack.reactivate')
  await visitor.isIn()
}

async function choosesAPassword(context: TestContext): Promise<void> {
  const visitor = await Visitor.come(context, { lang: 'en' })
  await visitor.enter('kaveh')
  await visitor.field('account.newPassword').fill('sabz-abi-7')
  await visitor.field('account.repeatPassword').fill('sabz-abi-8')
  await visitor.press('account.saveNewPassword')
  await visitor.sees('account.passwordsDiffer')

  // Opened anew, the app has forgotten the temporary password.
  await visitor.page.reload()
  await visitor.field('account.tempPassword').fill('not it')
  for (const key of ['account.newPassword', 'account.repeatPassword'] as const)
    await visitor.field(key).fill('sabz-abi-7')
  await visitor.press('account.saveNewPassword')
  await visitor.sees('auth.err.wrong_password')
  await visitor.field('account.tempPassword').fill(PASSWORD)
  await visitor.loseAnswer('/auth/profile')
  await visitor.press('account.saveNewPassword')
  await visitor.isIn()
  await visitor.page.reload()
  await visitor.isIn()
}

/** The session has ended with the old password. */
async function learnsThatItCounts(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  context.service.control.setOptions({ keepsFormerToken: false })
  const visitor = await Visitor.come(context, { lang })
  await visitor.enter('kaveh')
  for (const key of ['account.newPassword', 'account.repeatPassword'] as const)
    await visitor.field(key).fill('sabz-abi-7')
  await visitor.loseAnswer('/auth/profile')
  await visitor.press('account.saveNewPassword')
  await visitor.page
    .getByRole('alert')
    .filter({ hasText: visitor.text('account.passwordSaved') })
    .waitFor()
  await visitor.field('login.password').fill('sabz-abi-7')
  await visitor.press('login.submit')
  await visitor.isIn()
}

async function addsANumber(context: TestContext): Promise<void> {
  const { control } = context.service
  const visitor = await Visitor.come(context)
  control.setOptions({ sms: true })
  await visitor.enter('nika')
  await visitor.field('account.phone').fill('۰۹۱۲ ۵۵۵ ۴۴۳۳')
  await visitor.field('account.currentPassword').fill(PASSWORD)
  await visitor.press('account.sendCode')
  await visitor.press('account.change')
  await visitor.press('account.sendCode')
  await visitor.field('auth.codeLength').fill('999999')
  await visitor.sees('auth.err.otp_wrong')
  await visitor.loseAnswer('/auth/contact/verify')
  await visitor.field('auth.codeLength').fill(control.lastCode({ phone: '+989125554433' }) ?? '')
  await visitor.isIn()
}

async function waitsForApproval(context: TestContext): Promise<void> {
  const { control } = context.service
  const visitor = await Visitor.come(context, { lang: 'en' })
  await visitor.enter('nika')
  await visitor.press('account.abroadLink')
  await visitor.field('account.abroadNote').fill('Germany, a student')
  await visitor.field('auth.abroadEmail').fill(' Nika@Example.com ')
  await visitor.loseAnswer('/auth/abroad')
  await visitor.page.keyboard.press('Enter')
  await visitor.sees('error.network')
  await visitor.press('account.abroadSubmit')
  await visitor.sees('account.pendingTitle')
  assert.equal(control.log({ name: 'POST /auth/abroad' }).length, 1)
  await visitor.page.getByText('nika@example.com', { exact: true }).waitFor()
  await visitor.field('account.thread.replyPh').fill('I am here until summer')
  await visitor.press('account.thread.send')
  await visitor.page.getByText('I am here until summer', { exact: true }).waitFor()
  await visitor.press('account.haveIranNumber')
  await visitor.press('common.back')

  control.answerAbroad({ user: 'nika', approved: true })
  await visitor.press('account.checkAgain')
  await visitor.isIn()
}

/** The service has saved the password, and takes no second one. */
async function losesTheAnswer(context: TestContext): Promise<void> {
  const { control } = context.service
  control.setOptions({ sms: true })
  const visitor = await Visitor.come(context, { lang: 'en' }, 'auth.phoneTitle')
  await visitor.press('auth.withPassword')
  await visitor.press('auth.forgotPassword')
  await visitor.field('auth.identifier').fill('sara')
  await visitor.press('auth.sendCode')
  await visitor.press('auth.otherAccount')
  await visitor.press('auth.sendCode')
  await visitor.field('auth.codeLength').waitFor()
  const message = `Your Tavik code is ${control.lastCode({ user: 'sara' })}, for 5 minutes.`
  await visitor.field('auth.codeLength').evaluate((field, text) => {
    ;(field as HTMLInputElement).focus()
    document.execCommand('insertText', false, text)
  }, message)
  await visitor.loseAnswer('/auth/profile')
  await visitor.field('auth.password').fill('rainy-2027')
  await visitor.press('auth.newPassSave')
  await visitor.sees('error.network')
  await visitor.press('auth.newPassSave')
  await visitor.page
    .getByRole('alert')
    .filter({ hasText: visitor.text('auth.newPassSaved') })
    .waitFor()
  await visitor.press('login.submit')
  await visitor.isIn()
}

export const tests: BrowserTest[] = [
  { name: 'tells why a sign-in was refused', run: isRefused },
  { name: 'asks for the second factor', run: showsTheSecondFactor },
  { name: 'takes a recovery code', run: usesARecoveryCode },
  { name: 'goes one step by a double click', run: clicksTwice },
  { name: 'opens a disabled account again', run: comesBack },
  { name: 'leads in though the answer to a new password was lost', run: losesTheAnswer },
  { name: 'holds a temporary password at its gate', run: choosesAPassword },
  ...inBoth('says that a new password counts when it has ended the session', learnsThatItCounts),
  { name: 'holds an account without a number at its gate', run: addsANumber },
  { name: 'opens the app once a request from abroad is approved', run: waitsForApproval },
]
