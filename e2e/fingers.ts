import type { CDPSession, Page } from 'playwright-core'

interface Point {
  x: number
  y: number
}

/** One finger on the screen, as the browser itself would hear it. */
export class Finger {
  private constructor(
    private readonly session: CDPSession,
    private at: Point,
  ) {}

  static async on(page: Page): Promise<Finger> {
    return new Finger(await page.context().newCDPSession(page), { x: 0, y: 0 })
  }

  private send(type: 'touchStart' | 'touchMove' | 'touchEnd'): Promise<unknown> {
    const touchPoints = type === 'touchEnd' ? [] : [this.at]
    return this.session.send('Input.dispatchTouchEvent', { type, touchPoints })
  }

  async down(at: Point): Promise<void> {
    this.at = at
    await this.send('touchStart')
  }

  /** Moves there in steps, as a finger does. */
  async move(to: Point, steps = 8): Promise<void> {
    const from = this.at
    for (let step = 1; step <= steps; step += 1) {
      const share = step / steps
      this.at = { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }
      await this.send('touchMove')
    }
  }

  async up(): Promise<void> {
    await this.send('touchEnd')
  }

  // What must be quick is sent at once: on a busy machine an answer may take as long as a long press.

  async tap(at: Point): Promise<void> {
    await Promise.all([this.down(at), this.up()])
  }

  async doubleTap(at: Point): Promise<void> {
    await Promise.all([this.tap(at), this.tap(at)])
  }

  /** The finger stays down. */
  async pull(from: Point, to: Point, steps?: number): Promise<void> {
    await Promise.all([this.down(from), this.move(to, steps)])
  }

  async drag(from: Point, to: Point, steps?: number): Promise<void> {
    await this.pull(from, to, steps)
    await this.up()
  }
}
