import assert from 'node:assert/strict'
import type { BrowserTest } from './harness'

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
]
