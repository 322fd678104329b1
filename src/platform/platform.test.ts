import { readdirSync } from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'

const here = import.meta.dirname

/** Parts of the screens, which no test in Node draws. */
const SCREENS = ['keyboardMotion.web.ts', 'screenStack.web.ts', 'TransitionView.web.ts']

test('every browser half that a store may need loads without a browser', { timeout: 60_000 }, async () => {
  const halves = readdirSync(here, { recursive: true, encoding: 'utf8' }).filter(
    (name) => name.endsWith('.web.ts') && !SCREENS.includes(path.basename(name)),
  )
  expect(halves).toContain('storage/files.web.ts')
  for (const name of halves) await import(/* @vite-ignore */ path.join(here, name))
})
