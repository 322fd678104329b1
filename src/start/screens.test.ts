import { readdirSync } from 'node:fs'
import { expect, it } from 'vitest'
import { entryScreens, gatedScreens, openScreens } from './screens'

/** The router opens what stands in no group to everybody, signed in or not. */
it('says of each screen who may open it', () => {
  const files = readdirSync('src/routes', { recursive: true, encoding: 'utf8' })
  const routes = files.filter((file) => /^[^_+].*\.tsx$/.test(file) && !file.startsWith('dev/'))
  const named = [...openScreens, ...gatedScreens, ...entryScreens].map(([route]) => `${route}.tsx`)
  expect(named.sort()).toEqual(routes.sort())
})
