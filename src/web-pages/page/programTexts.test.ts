import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { programTexts, textsFile } from '../../../scripts/pagePrograms'

test('the app hands over the programs as they are written today ("npm run pages" makes them anew)', async () => {
  expect(readFileSync(textsFile, 'utf8')).toBe(await programTexts())
})
