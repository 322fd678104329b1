import { expect, it } from 'vitest'
import { newClientId } from './localIds'

it('makes client ids of the time and twenty random digits', () => {
  const now = Date.UTC(2025, 0, 2, 3, 4, 5, 678)
  expect(newClientId(() => 0.5, now)).toBe(`c${now.toString(36)}80000000800000008000`)
})
