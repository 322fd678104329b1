import { expect, test } from 'vitest'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from '@/messaging/testRecords'
import { createListMemory } from './listMemory'

const ME = 1

const talk = (...ids: number[]) => ids.map((id) => aMessage({ id, senderId: id % 2 ? ME : 2 }))

function opened(messages: Message[]) {
  const memory = createListMemory()
  memory.step(messages, ME)
  memory.settled = true
  return memory
}

test('counts what came, but not what the list opened with', () => {
  const first = talk(1, 2)
  const memory = createListMemory()
  memory.step(first, ME)
  expect(memory.step([...first, aMessage({ id: 4 })], ME)).toMatchObject({ fresh: [], incoming: 0 })

  const settled = opened(first)
  const news = [aMessage({ id: 3, senderId: ME }), aMessage({ id: 4 }), aMessage({ id: 5, type: 'system' })]
  const step = settled.step([...first, ...news], ME)
  expect(step).toMatchObject({ own: 1, incoming: 1 })
  expect(step.fresh.map((row) => row.id)).toEqual([5, 4, 3])
})

test('moves on once for a list that is drawn again', () => {
  const memory = opened(talk(1, 2))
  const next = [...talk(1, 2), aMessage({ id: 4 })]
  expect(memory.step(next, ME).incoming).toBe(1)
  expect(memory.step(next, ME).incoming).toBe(1)
  expect(memory.step([...next], ME).incoming).toBe(0)
})

test('a sent message neither comes nor leaves when the service confirms it', () => {
  const before = talk(1, 2)
  const memory = opened(before)
  const local = aMessage({ id: -1, senderId: ME, tempId: 't', clientId: 'c', sending: true, content: 'Hi' })
  const sent = memory.step([...before, local], ME)
  const confirmed = aMessage({ id: 3, senderId: ME, clientId: 'c', content: 'Hi' })
  const key = memory.keyer.keyOf(local)
  expect(sent.own).toBe(1)
  expect(memory.step([...before, confirmed], ME)).toMatchObject({ fresh: [], leaving: [], own: 0 })
  expect(memory.keyer.keyOf(confirmed)).toBe(key)
})

test('ten pictures sent at once are the user\u2019s own, though too many to slide in', () => {
  const before = talk(1, 2)
  const memory = opened(before)
  const local = (at: number) =>
    aMessage({ id: -at, senderId: ME, tempId: `t${at}`, clientId: `c${at}`, sending: true })
  const sent = [...before, ...Array.from({ length: 10 }, (_, at) => local(at + 1))]
  expect(memory.step(sent, ME)).toMatchObject({ fresh: [], own: 10, incoming: 0 })
  expect(memory.step([...sent], ME).own).toBe(0)
})

test('all that was missed counts, but not as if the user had just sent a part of it', () => {
  const missed = talk(1, 2, 3, 4, 5, 6, 7, 8, 9, 10)
  expect(opened(talk(1, 2)).step(missed, ME)).toMatchObject({ fresh: [], own: 0, incoming: 4 })
})

test('lets a few rows near the newest be seen leaving', () => {
  const rows = talk(...Array.from({ length: 60 }, (_, at) => at + 1))
  const without = (...ids: number[]) => rows.filter((row) => !ids.includes(row.id))
  const leaving = (left: Message[]) =>
    opened(rows)
      .step(left, ME)
      .leaving.map(({ message, index }) => [message.id, index])
  expect(leaving(without(58, 59))).toEqual([[59, 1], [58, 2]]) // prettier-ignore
  expect(leaving(without(3))).toEqual([])
  expect(leaving(without(56, 57, 58, 59))).toEqual([])
})
