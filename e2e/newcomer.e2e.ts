import assert from 'node:assert/strict'
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'
import path from 'node:path'
import type { BrowserTest, TestContext } from './harness'
import { Visitor } from './visitor'

async function freePort(): Promise<number> {
  const probe = createServer().listen(0, '127.0.0.1')
  await once(probe, 'listening')
  const { port } = probe.address() as AddressInfo
  probe.close()
  return port
}

/** What somebody sees who has just fetched the project and follows the README. */
async function tries({ browser }: TestContext): Promise<void> {
  const [app, service] = [await freePort(), await freePort()]
  const start = spawn('npm', ['start'], {
    cwd: path.resolve(import.meta.dirname, '..'),
    env: { ...process.env, APP_PORT: String(app), SERVICE_PORT: String(service) },
    stdio: ['ignore', 'pipe', 'inherit'],
    detached: true,
  })
  const context = await browser.newContext({ locale: 'en-GB', timezoneId: 'Europe/London' })
  try {
    await new Promise<void>((resolve) => {
      let told = ''
      start.stdout.on('data', (piece) => {
        told += piece
        if (/Password of every account.*Ctrl/s.test(told)) resolve()
      })
    })
    const page = await context.newPage()
    const complaints: string[] = []
    context.on('console', (message) => {
      if (['error', 'warning'].includes(message.type())) complaints.push(message.text())
    })
    context.on('weberror', (event) => complaints.push(String(event.error())))
    // The first visit bundles the app.
    await page.goto(`http://localhost:${app}`, { timeout: 200_000 })
    const visitor = new Visitor(page, 'en')
    await visitor.press('auth.withPassword')
    await visitor.enter('sara')
    await visitor.press('contacts.later')
    await visitor.isIn()
    await page.goto(`http://localhost:${app}/games`, { timeout: 30_000 })
    await page.frameLocator('iframe').getByRole('button', { name: 'New noughts' }).click()
    await page.frameLocator('iframe').getByText('Waiting').waitFor()
    assert.deepEqual(complaints, [])
  } finally {
    await context.close()
    process.kill(-start.pid!, 'SIGTERM')
  }
}

export const tests: BrowserTest[] = [
  { name: 'the app that npm start serves can be tried', isLong: true, run: tries },
]
