import assert from 'node:assert/strict'
import type { Locator } from 'playwright-core'
import { blankPng, drawPng } from '../service/seed/png'
import { textTables, type TextKey } from '../src/i18n/textTables'
import { addAccount } from './accounts.e2e'
import { Finger } from './fingers'
import { type BrowserTest, inBoth, type TestContext } from './harness'
import { Talker } from './talker'

const CAPTION = 'Look at these'

interface LocalFile {
  name: string
  mimeType: string
  buffer: Buffer
}

const picture = (name: string, hue: number): LocalFile => ({
  name,
  mimeType: 'image/png',
  buffer: drawPng(320, 240, (x, y) => [hue, x * 255, y * 255]),
})
const THREE = [picture('one.png', 20), picture('two.png', 120), picture('three.png', 220)]

/** Answers the dialog that a press opens. */
async function give(user: Talker, button: Locator, files: LocalFile | LocalFile[]): Promise<void> {
  const [dialog] = await Promise.all([user.page.waitForEvent('filechooser'), button.click()])
  await dialog.setFiles(files)
}

async function openPanel(user: Talker): Promise<void> {
  const panel = user.page.getByTestId('attach-panel')
  await panel.waitFor({ state: 'detached' })
  await user.button('chat.attach').click()
  await panel.waitFor()
}

async function sendFile(user: Talker, file: LocalFile): Promise<void> {
  await openPanel(user)
  await give(user, user.button('gallery.file'), file)
}

async function sendPictures(user: Talker, files: LocalFile[]): Promise<void> {
  await openPanel(user)
  await give(user, user.button('gallery.pickMore'), files)
  await user.page.getByPlaceholder(user.text('gallery.caption')).fill(CAPTION)
  await user.button('gallery.send').click()
}

const photos = (user: Talker) => user.bubble(CAPTION).getByLabel(user.text('chat.photo'))
const viewed = (user: Talker) => user.page.getByTestId('viewed-picture')
const toast = (user: Talker, text: string) => user.page.getByRole('alert').filter({ hasText: text }).waitFor()

async function boxOf(place: Locator) {
  const box = await place.boundingBox()
  assert.ok(box)
  return box
}

async function middleOf(place: Locator) {
  const { x, y, width, height } = await boxOf(place)
  return { x: x + width / 2, y: y + height / 2 }
}

async function sharePictures(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const [sara, emma] = await Promise.all([
    Talker.signIn(context, 'sara', { lang, touch: true }),
    Talker.signIn(context, 'emma', { lang }),
  ])
  await sara.row('Emma Clarke').click()
  context.service.control.addFault({ on: 'POST /upload', what: 'hold' })
  await sendPictures(sara, THREE)
  const progress = sara.page
    .getByRole('progressbar')
    .filter({ hasText: sara.text('chat.uploading', { name: '' }) })
  await progress.waitFor()
  assert.equal(await photos(sara).count(), 0, 'shown as sent while it goes up')
  context.service.control.liftFaults()
  await photos(sara).nth(2).waitFor()
  await progress.waitFor({ state: 'detached' })

  await emma.row('سارا').click()
  await photos(emma).nth(2).waitFor()
  assert.equal(await photos(emma).count(), 3)

  const thumbnail = photos(sara).nth(1)
  const place = await boxOf(thumbnail)
  const finger = await Finger.on(sara.page)
  await finger.tap(await middleOf(thumbnail))
  await sara.page.waitForFunction(() => {
    const shown = document.querySelector('[data-testid=viewed-picture]')?.getBoundingClientRect()
    return shown && Math.round(shown.width) === innerWidth
  })
  const middle = await middleOf(viewed(sara))
  await finger.doubleTap(middle)
  await sara.page.waitForFunction(
    () =>
      document.querySelector('[data-testid=viewed-picture]')!.getBoundingClientRect().width > 2 * innerWidth,
  )
  await finger.doubleTap(middle)
  await sara.page.waitForFunction(
    () =>
      document.querySelector('[data-testid=viewed-picture]')!.getBoundingClientRect().width < innerWidth + 1,
  )

  // Where it is taken away, it must have landed.
  await sara.page.evaluate(() => {
    const picture = document.querySelector('[data-testid=viewed-picture]')!
    const remove = Node.prototype.removeChild
    Node.prototype.removeChild = function <Child extends Node>(this: Node, child: Child): Child {
      if (child.contains(picture)) {
        const { x, y, width, height } = picture.getBoundingClientRect()
        document.body.dataset.landed = JSON.stringify({ x, y, width, height })
      }
      return remove.call(this, child) as Child
    }
  })
  await finger.drag(middle, { x: middle.x, y: middle.y + 260 })
  await viewed(sara).waitFor({ state: 'detached' })
  const landed = JSON.parse(
    (await sara.page.evaluate(() => document.body.dataset.landed)) ?? '{}',
  ) as typeof place
  for (const side of ['x', 'y', 'width', 'height'] as const) {
    assert.ok(Math.abs(landed[side] - place[side]) < 3, `${side}: ${landed[side]} in place of ${place[side]}`)
  }
}

/** What is refused is not shown as sent, and can be sent again; what finds no line goes by itself. */
async function tryAgain(context: TestContext): Promise<void> {
  const { control } = context.service
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.row('Emma Clarke').click()
  const paper = { name: 'letter.txt', mimeType: 'text/plain', buffer: Buffer.from('Dear Emma') }
  const sent = () => control.log({ name: 'message:send' }).length

  const refusals: [status: number, key: TextKey][] = [
    [413, 'error.fileTooBig'],
    [507, 'auth.err.diskFull'],
  ]
  for (const [status, key] of refusals) {
    const body = { error: textTables[key].fa }
    control.addFault({ on: 'POST /upload', what: 'answer', status, body, times: 1 })
    await sendFile(sara, paper)
    await toast(sara, sara.text(key))
  }
  assert.equal(sent(), 0)

  const cut = sara.page.waitForEvent('requestfailed', (request) => request.url().endsWith('/api/upload'))
  await sara.page.route('**/api/upload', (route) => route.abort())
  await sendFile(sara, paper)
  await cut
  await sara.button('common.back').click()
  await sara.row('Emma Clarke').click()
  await sara.page.getByRole('progressbar').filter({ hasText: 'letter.txt' }).waitFor()
  assert.equal(sent(), 0)
  await sara.page.unroute('**/api/upload')
  const letter = sara.bubble('letter.txt')
  await letter.waitFor()
  assert.equal(sent(), 1)

  const save = async () => {
    const download = sara.page.waitForEvent('download')
    await sara.choose('letter.txt', 'save.toDownloads')
    assert.equal((await download).suggestedFilename(), 'letter.txt')
  }
  await save()
  await save()
}

/** A file that is on its way arrives in the chat it was meant for, or nowhere. */
async function leaveWhileSending(context: TestContext): Promise<void> {
  const { control } = context.service
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.row('Emma Clarke').click()
  control.addFault({ on: 'POST /upload', what: 'hold' })
  await sendPictures(sara, THREE)
  await sara.button('common.back').click()
  await sara.row('Game night').click()
  control.liftFaults()
  await sara.button('common.back').click()
  await sara
    .row('Emma Clarke')
    .filter({ hasText: sara.text('chat.photo') })
    .waitFor()
  assert.equal(control.log({ name: 'message:send' }).length, 3)

  control.addFault({ on: 'POST /upload', what: 'hold' })
  await sara.row('Emma Clarke').click()
  await sendPictures(sara, THREE)
  await sara.page.getByRole('progressbar').first().waitFor()
  await sara.button('common.back').click()
  await Promise.all([toast(sara, sara.text('chat.uploadFailed')), addAccount(sara, 'reza')])
  control.liftFaults()
  await sara.page.waitForTimeout(500)
  assert.equal(control.log({ name: 'message:send' }).length, 3, 'posted by another account')
}

/** What found no line is asked for again with the next connection. */
async function picturesLater(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara')
  const { page } = sara
  const album = sara.bubble('کدوم برای پوستر؟').locator('img')
  await page.route('**/uploads/landscape-*', (route) => route.abort())
  await sara.row('مینا راد').click()
  await sara.bubble('کدوم برای پوستر؟').waitFor()
  await album.first().waitFor({ state: 'detached' })
  await page.unroute('**/uploads/landscape-*')
  context.service.control.cutSockets({ user: 'sara' })
  await album.nth(3).waitFor()
  await page.waitForFunction(() =>
    [...document.querySelectorAll<HTMLImageElement>('[data-testid=bubble] img')].every(
      ({ naturalWidth }) => naturalWidth > 0,
    ),
  )
}

/** Files are not always what they say. */
async function oddFiles(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.row('Emma Clarke').click()
  const text = Buffer.from('no picture at all')
  await sendPictures(sara, [
    { name: 'false.png', mimeType: 'image/png', buffer: text },
    { name: 'huge.png', mimeType: 'image/png', buffer: blankPng(12_000, 8500) },
  ])
  await photos(sara).first().waitFor({ timeout: 60_000 })
  await sara.bubble('false.png').waitFor()

  await sendFile(sara, { name: '..\\..\\\u202Egnp.exe', mimeType: 'application/x-msdownload', buffer: text })
  const attachment = sara.page.getByTestId('bubble').filter({ hasText: 'gnp.exe' }).getByRole('button')
  const download = sara.page.waitForEvent('download')
  await attachment.dblclick()
  assert.equal((await download).suggestedFilename(), 'gnp.exe')
  assert.equal(context.service.control.log({ name: 'message:react' }).length, 0, 'two taps on a file react')
}

/** The service hands it over as mere bytes. */
async function readPaper(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.row('Emma Clarke').click()
  await sendFile(sara, { name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') })
  const [download] = await Promise.all([
    sara.page.waitForEvent('download'),
    sara.page.waitForEvent('popup'),
    sara.page.getByTestId('bubble').filter({ hasText: 'plan.pdf' }).getByRole('button').click(),
  ])
  assert.equal(download.suggestedFilename(), 'plan.pdf')
}

/** A picture that covers the screen has the keys to itself, until a call lies over it. */
async function lookByKeys(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const { page } = sara
  await sara.row('امید').first().click()
  const photo = page.getByLabel(sara.text('chat.photo')).last()
  const focused = (label: TextKey) =>
    page.waitForFunction(
      (label) => document.activeElement?.getAttribute('aria-label') === label,
      sara.text(label),
    )
  await photo.press('Enter')
  await viewed(sara).waitFor()
  await page.keyboard.press('Tab')
  await focused('common.close')
  await page.keyboard.press('Tab')
  await focused('save.toGallery')
  await page.keyboard.press('Escape')
  await viewed(sara).waitFor({ state: 'detached' })
  await focused('chat.photo')

  await photo.press('Enter')
  await viewed(sara).waitFor()
  const conversationId = Number(new URL(page.url()).pathname.split('/').pop())
  const caller = { callerId: 9999, callerName: 'Omid', callerAvatar: null }
  const payload = { conversationId, ...caller, isGroup: false, groupName: null, callType: 'audio' }
  context.service.control.send({ user: 'sara', event: 'call:incoming', payload })
  await sara.button('call.decline').press('Enter')
  await page.getByTestId('ring-screen').waitFor({ state: 'detached' })
  assert.ok(await viewed(sara).isVisible())
}

/** The router makes all screens anew when a browser goes back to before a reload. */
async function goesBackWhileItSends(context: TestContext): Promise<void> {
  const { control } = context.service
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  await sara.row('Emma Clarke').click()
  await sara.title.waitFor()
  await sara.page.reload()
  await sara.title.waitFor()
  control.addFault({ on: 'POST /upload', what: 'hold' })
  await sendFile(sara, { name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('notes') })
  while (!control.log({ name: 'POST /upload' }).length) await sara.page.waitForTimeout(50)
  await sara.page.goBack()
  await sara.searchField.waitFor()
  control.liftFaults()
  await sara.row('Emma Clarke').getByText(sara.text('chat.file')).waitFor()
}

export const tests: BrowserTest[] = [
  { name: 'a file goes out though the browser goes back to before a reload', run: goesBackWhileItSends },
  ...inBoth('sends an album and looks at its pictures', sharePictures),
  { name: 'sends nothing that did not go up, and lets the user try again', run: tryAgain },
  {
    name: 'posts a file where it was meant to go when its screen or account is left',
    run: leaveWhileSending,
  },
  { name: 'keeps the keys in a viewed picture, also after a call rang over it', run: lookByKeys },
  { name: 'shows pictures that found no line once there is one', run: picturesLater },
  { name: 'saves a PDF and shows it', run: readPaper },
  { name: 'takes very large pictures, false ones and names that hide their ending', run: oddFiles },
]
