import { expect, it } from 'vitest'
import { ApiError, isMissingRoute } from './apiError'

it('tells a missing route from a missing chat', () => {
  expect(isMissingRoute(new ApiError('HTTP 404', 404))).toBe(true)
  expect(isMissingRoute(new ApiError('چت پیدا نشد', 404))).toBe(false)
  expect(isMissingRoute({ status: 404, message: 'HTTP 404' })).toBe(false)
})
