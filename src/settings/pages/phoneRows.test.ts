import { expect, test } from 'vitest'
import { isXiaomiFamily } from './phoneRows'

test('knows the family by maker or brand', () => {
  expect(isXiaomiFamily(' XIAOMI ', null)).toBe(true)
  expect(isXiaomiFamily(null, 'POCO')).toBe(true)
  expect(isXiaomiFamily('Pocophone', '')).toBe(false)
})
