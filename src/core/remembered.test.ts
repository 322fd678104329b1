import { expect, test } from 'vitest'
import { tellFollowers } from '@/core/session/followSession'
import { newSession } from '@/core/session/sessionGuard'
import { remembered } from './remembered'

test('an answer stands until a newer one has come, and never for the next user', async () => {
  tellFollowers(1)
  let answer = 'first'
  const question = remembered(async (id: number) => `${answer} of ${id}`)
  expect(question.last(5)).toBeNull()
  await question.ask(5)
  answer = 'second'
  const asking = question.ask(5)
  expect([question.last(5), question.last(6)]).toEqual(['first of 5', null])
  await asking
  expect(question.last(5)).toBe('second of 5')

  const outdated = question.ask(5)
  question.keep('changed', 5)
  await outdated
  expect(question.last(5)).toBe('changed')

  const late = question.ask(5)
  newSession()
  tellFollowers(2)
  await late
  expect(question.last(5)).toBeNull()
})
