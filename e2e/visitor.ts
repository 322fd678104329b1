import type { Page } from 'playwright-core'
import { PASSWORD } from '../service/seed/people'
import { textTables, type TextKey } from '../src/i18n/textTables'
import type { OpenOptions, TestContext } from './harness'

/** Somebody who stands at the door, and finds everything by what it says. */
export class Visitor {
  constructor(
    readonly page: Page,
    private readonly lang: 'fa' | 'en',
  ) {}

  /** `title`: of the form that is the first. */
  static async come(
    context: TestContext,
    options: OpenOptions = {},
    title: TextKey = 'login.title',
  ): Promise<Visitor> {
    const page = await context.open({ reducedMotion: true, ...options })
    const visitor = new Visitor(page, options.lang ?? 'fa')
    await visitor.sees(title)
    // Until the service has told which form is the first, another one may take its place.
    while (!context.service.control.log({ name: 'GET /auth/options' }).length) await page.waitForTimeout(50)
    return visitor
  }

  text = (key: TextKey) => textTables[key][this.lang]
  field = (key: TextKey) => this.page.getByLabel(this.text(key), { exact: true })
  button = (key: TextKey) => this.page.getByRole('button', { name: this.text(key), exact: true })
  press = (key: TextKey) => this.button(key).click()
  sees = (key: TextKey) => this.page.getByText(this.text(key), { exact: true }).first().waitFor()
  isIn = () => this.page.getByPlaceholder(this.text('chats.searchPh')).waitFor()

  /** The service does what is asked next, but its answer gets lost. */
  loseAnswer = (path: string) =>
    this.page.route(
      `**/api${path}`,
      async (route) => {
        await route.fetch()
        await route.abort()
      },
      { times: 1 },
    )

  async enter(name: string, password = PASSWORD): Promise<void> {
    await this.field('auth.identifier').fill(name)
    await this.field('login.password').fill(password)
    await this.press('login.submit')
  }
}
