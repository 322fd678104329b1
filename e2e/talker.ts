import type { Locator, Page } from 'playwright-core'
import { PASSWORD } from '../service/seed/people'
import { textTables, type TextKey } from '../src/i18n/textTables'
import { iconPaths } from '../src/ui/iconPaths'
import type { OpenOptions, TestContext } from './harness'

/** Someone with a phone of their own, who finds everything by what it says in their language. */
export class Talker {
  private constructor(
    readonly page: Page,
    private readonly lang: 'fa' | 'en',
  ) {}

  static async signIn(context: TestContext, username: string, options: OpenOptions = {}): Promise<Talker> {
    // The cat at the door and the first screens' entrances would take half of a test's time.
    const page = await context.open({ ...options, reducedMotion: true })
    const talker = new Talker(page, options.lang ?? 'fa')
    await page.getByLabel(talker.text('auth.identifier'), { exact: true }).fill(username)
    await page.getByLabel(talker.text('login.password'), { exact: true }).fill(PASSWORD)
    await talker.button('login.submit').click()
    await talker.searchField.waitFor()
    if (!options.reducedMotion) await page.emulateMedia({ reducedMotion: 'no-preference' })
    return talker
  }

  text(key: TextKey, vars: Record<string, string> = {}): string {
    return textTables[key][this.lang].replace(/\{(\w+)\}/g, (hole, name: string) => vars[name] ?? hole)
  }

  says = (key: TextKey) => this.page.getByText(this.text(key), { exact: true })
  button = (key: TextKey) => this.page.getByRole('button', { name: this.text(key), exact: true })
  /** The last: a menu that leaves keeps its rows to the end. */
  item = (key: TextKey, vars?: Record<string, string>) =>
    this.page.getByRole('menuitem', { name: this.text(key, vars) }).last()
  bubble = (text: string): Locator => this.page.getByTestId('bubble').filter({ hasText: text })
  /** A bubble of the user's own that has come so far. */
  marked = (text: string, mark: 'check' | 'double-check'): Locator =>
    this.bubble(text).filter({ has: this.page.locator(`path[d="${iconPaths[mark]}"]`) })
  row = (text: string): Locator => this.page.getByTestId('chat-row').filter({ hasText: text })

  get searchField(): Locator {
    return this.page.getByPlaceholder(this.text('chats.searchPh'))
  }
  get field(): Locator {
    return this.page.getByTestId('composer').getByRole('textbox')
  }
  get title(): Locator {
    return this.page.getByTestId('chat-title')
  }

  /** Waits until a message stands within the window. */
  async sees(text: string): Promise<void> {
    await this.page.waitForFunction((text) => {
      const all = [...document.querySelectorAll('[data-testid=bubble]')]
      const boxes = all
        .filter((one) => one.textContent.includes(text))
        .map((one) => one.getBoundingClientRect())
      return boxes.some(({ top, bottom }) => top > 0 && bottom < innerHeight)
    }, text)
  }

  /** The line under the chat's title; the last, as an older one may still fade. */
  status = (key: TextKey): Locator => this.title.getByText(this.text(key)).last()

  async find(username: string): Promise<void> {
    await this.searchField.fill(username)
    await this.page
      .getByTestId('found-user')
      .filter({ hasText: `@${username}` })
      .click()
    await this.title.waitFor()
  }

  async write(text: string): Promise<void> {
    await this.field.fill(text)
    await this.field.press('Enter')
  }

  /** Chooses from the menu of a message. */
  async choose(message: string, action: TextKey): Promise<void> {
    await this.bubble(message).click({ button: 'right' })
    await this.item(action).click()
  }

  /** Chooses from the menu of the open chat. */
  async chooseForChat(action: TextKey, vars?: Record<string, string>): Promise<void> {
    await this.button('chat.more').click()
    await this.item(action, vars).click()
  }
}
