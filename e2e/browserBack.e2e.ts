import assert from 'node:assert/strict'
import type { BrowserTest } from './harness'
import { Talker } from './talker'

export const tests: BrowserTest[] = [
  {
    name: "the browser's back closes a layer before it leaves the app",
    async run(context) {
      const page = await context.open({ path: '/dev/ui-kit', lang: 'en' })
      const layer = page.getByRole('dialog')
      for (let round = 0; round < 2; round += 1) {
        await page.getByTestId('sheet-open').click()
        await layer.waitFor()
        await page.goBack()
        await layer.waitFor({ state: 'detached' })
        assert.equal(new URL(page.url()).pathname, '/dev/ui-kit')
      }
      await page.goBack()
      await page.waitForURL('about:blank')
    },
  },
  {
    name: 'a chat opened by its address leaves nothing of it behind',
    async run(context) {
      const sara = await Talker.signIn(context, 'sara')
      await sara.row('Emma').click()
      await sara.title.waitFor()
      await sara.page.reload()
      await sara.button('common.back').click()
      await sara.page.waitForURL(({ pathname, search }) => pathname + search === '/')
    },
  },
  {
    name: "back from a new group's invite link is its chat",
    async run(context) {
      const sara = await Talker.signIn(context, 'sara')
      await sara.button('chats.newGroup').click()
      await sara.page.getByPlaceholder(sara.text('group.namePh')).fill('Tea')
      await sara.button('group.create').click()
      const invite = sara.page.getByTestId('group-invite')
      await invite.waitFor()
      await sara.page.goBack()
      await invite.waitFor({ state: 'detached' })
      await sara.page.goBack()
      await sara.title.getByText('Tea').waitFor()
      await sara.page.goBack()
      await sara.searchField.waitFor()
    },
  },
  {
    name: 'who loads the app anew in a channel goes back to its server, then to the servers',
    async run(context) {
      const sara = await Talker.signIn(context, 'sara')
      await sara.page.getByRole('tab', { name: sara.text('nav.channels') }).click()
      await sara.page.getByTestId('server-row').filter({ hasText: 'استودیو' }).click()
      await sara.button('srv.enterServer').click()
      await sara.page.getByRole('button', { name: 'english-corner' }).click()
      await sara.field.waitFor()
      await sara.page.reload()
      await sara.button('channel.back').click()
      await sara.page.getByTestId('server-name').waitFor()
      await sara.button('srv.backToList').click()
      await sara.page.getByRole('heading', { name: sara.text('srv.serversTitle') }).waitFor()
    },
  },
  {
    name: 'who loads the app anew on the screen of a call finds the chats',
    async run(context) {
      const sara = await Talker.signIn(context, 'sara')
      await sara.page.goto(`${context.baseUrl}/call`)
      await sara.searchField.waitFor()
    },
  },
  {
    name: 'the focus comes back to where it was',
    async run(context) {
      const sara = await Talker.signIn(context, 'sara')
      const focusIsOn = (selector: string) =>
        sara.page.waitForFunction((selector) => document.activeElement?.matches(selector), selector)
      await sara.row('Emma').press('Enter')
      await sara.button('chat.more').press('Enter')
      await sara.item('chats.clearHistory').press('Enter')
      await sara.button('common.cancel').press('Enter')
      await sara.button('common.cancel').waitFor({ state: 'detached' })
      await sara.button('common.back').press('Enter')
      await focusIsOn('[data-testid=chat-row]')
    },
  },
  {
    name: 'who writes by touch finds no ring around the chat',
    async run(context) {
      const sara = await Talker.signIn(context, 'sara', { touch: true })
      await sara.row('Emma').tap()
      await sara.field.pressSequentially('On my way')
      await sara.button('common.send').tap()
      await sara.bubble('On my way').waitFor()
      await sara.page.goBack()
      const row = await sara.page.waitForFunction(() =>
        document.activeElement?.closest('[data-testid=chat-row]'),
      )
      assert.equal(await row.evaluate((row) => (row as Element).matches(':focus-visible')), false)
    },
  },
]
