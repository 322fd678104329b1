import { expect, it } from 'vitest'
import { newSession } from '@/core/session/sessionGuard'
import { tellOutcome } from './tellOutcome'
import { useToast } from './toast'

it.each([
  ['done', () => Promise.resolve()],
  ['failed', () => Promise.reject(new Error('no'))],
])('tells that something was %s, but not to the next account', async (told, request) => {
  const words = { done: 'done', failed: 'failed' }
  expect(await tellOutcome(request(), words)).toBe(told === 'done')
  expect(useToast.getState().message).toBe(told)

  useToast.getState().hide()
  const outcome = tellOutcome(request(), words)
  newSession()
  expect(await outcome).toBe(false)
  expect(useToast.getState().message).toBeNull()
})
