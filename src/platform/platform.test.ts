import { readdirSync } from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'

const here = import.meta.dirname

test('every browser half loads without a browser', async () => {
  const halves = readdirSync(here).filter((name) => name.endsWith('.web.ts'))
  expect(halves).toContain('files.web.ts')
  for (const name of halves) await import(/* @vite-ignore */ path.join(here, name))
})
