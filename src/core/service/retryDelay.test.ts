import { expect, test } from 'vitest'
import { retryDelayMs } from './retryDelay'

test.each([
  [0, 1000, 2000],
  [1, 1000, 2000],
  [2, 2000, 4000],
  [4, 8000, 16_000],
  [5, 10_000, 20_000],
  [99, 10_000, 20_000],
])('attempt %i waits %i to %i ms', (n, least, most) => {
  expect([retryDelayMs(n, 0), retryDelayMs(n, 1)]).toEqual([least, most])
})
