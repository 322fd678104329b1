import { expect, it } from 'vitest'
import { changedDelay, planServerChange } from './serverChangeRules'

it('plans the reloads of a server change', () => {
  const plan = (kinds: string[], isLoaded: boolean) =>
    Object.entries(planServerChange(new Set(kinds), isLoaded))
      .filter(([, on]) => on)
      .map(([name]) => name)
  expect(plan(['members'], true)).toEqual([])
  expect(plan(['channels'], false)).toEqual(['summaries'])
  expect(plan(['channels'], true)).toEqual(['detail'])
  expect(plan(['roles'], true)).toEqual(['detail', 'rejoin'])
  expect(plan(['detail'], true)).toEqual(['list', 'detail', 'rejoin'])
  expect([changedDelay(0), changedDelay(0.9999)]).toEqual([300, 1499])
})
