import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import type { BrowserTest, TestContext } from './harness'
import { reads } from './talk.e2e'
import { Talker } from './talker'

interface Shown {
  title: string
  body?: string
  onclick?: () => void
  close: () => void
}
type Watching = typeof globalThis & { shown: Shown[] }

/** Keeps the browser's notices in place of showing them. */
function keepNotices(): void {
  const shown: Shown[] = []
  const Notification = new Proxy(globalThis.Notification, {
    get(_real, name) {
      return name === 'permission' ? 'granted' : undefined
    },
    construct(_real, [title, options]: [string, object]) {
      const notice: Shown = {
        title,
        close() {
          shown.splice(shown.indexOf(this), 1)
        },
        ...options,
      }
      shown.push(notice)
      return notice
    },
  })
  Object.assign(globalThis, { Notification, shown })
}

/** Each page of these tests counts as the one in front; this one goes behind another window, or comes back. */
const setFocus = (page: Page, hasFocus: boolean) =>
  page.evaluate((hasFocus) => {
    document.hasFocus = () => hasFocus
    window.dispatchEvent(new Event(hasFocus ? 'focus' : 'blur'))
  }, hasFocus)

async function workBesides(context: TestContext): Promise<void> {
  const [sara, emma] = await Promise.all([
    Talker.signIn(context, 'sara', { lang: 'en' }),
    Talker.signIn(context, 'emma'),
  ])
  await sara.row('Emma Clarke').click()
  await sara.title.waitFor()
  const chat = new URL(sara.page.url()).pathname
  await sara.page.evaluate(keepNotices)
  await setFocus(sara.page, false)

  await emma.row('سارا').click()
  await emma.button('chat.attach').click()
  const [dialog] = await Promise.all([
    emma.page.waitForEvent('filechooser'),
    emma.button('gallery.file').click(),
  ])
  await dialog.setFiles({ name: 'plan.txt', mimeType: 'text/plain', buffer: Buffer.from('plan') })
  await sara.bubble('plan.txt').waitFor()
  await emma.marked('plan.txt', 'check').waitFor()
  const notices = await sara.page.evaluate(() =>
    (globalThis as Watching).shown.map(({ title, body }) => [title, body]),
  )
  assert.deepEqual(notices, [['Emma Clarke', sara.text('chat.file')]])

  await setFocus(sara.page, true)
  await emma.marked('plan.txt', 'double-check').waitFor()
  await sara.page.evaluate(() => (globalThis as Watching).shown[0]?.onclick?.())
  // The chat was open: one step back leaves it.
  await sara.button('common.back').click()
  await sara.title.waitFor({ state: 'detached' })
  await sara.searchField.waitFor()

  await setFocus(sara.page, false)
  const hasNotices = (count: number) =>
    sara.page.waitForFunction((count) => (globalThis as Watching).shown.length === count, count)
  await emma.write('Look at your phone')
  await hasNotices(1)
  await reads(context, 'sara', chat)
  await hasNotices(0)

  await emma.write('Between us')
  await hasNotices(1)
  context.service.control.endSessions({ user: 'sara' })
  await sara.button('login.submit').waitFor()
  assert.equal(await sara.page.evaluate(() => (globalThis as Watching).shown.length), 0)
}

export const tests: BrowserTest[] = [
  {
    name: 'a chat beside the window in which its user works stays unread, and tells of a file',
    run: workBesides,
  },
]
