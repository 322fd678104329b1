import { afterEach, expect, test } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { aConversation, aMessage } from '@/messaging/testRecords'
import { copiesOf, forwardTargets } from './forwardRules'

afterEach(() => useLangStore.setState({ lang: 'fa' }))

const person = aConversation({ id: 1, name: 'Sara' })
const rows = [
  person,
  aConversation({ id: 2, name: 'sara', isSaved: true }),
  aConversation({ id: 3, name: 'Sara group', type: 'group', otherUser: null }),
  aConversation({ id: 4, name: 'Sara of the service', isService: true }),
  { ...person, id: 5, otherUser: { ...person.otherUser!, isSystem: true } },
]
const found = (typed: string, order = [1, 2, 3]) => forwardTargets(rows, typed, order).map(({ id }) => id)

test('offers every chat that can be written in', () => {
  expect(found('  ')).toEqual([1, 2, 3])
  expect(found(' SARA ')).toEqual([1, 3])
})

test('leaves each chat in its place, and puts a new one below', () => {
  expect(found('', [3, 1])).toEqual([3, 1, 2])
})

test('finds the saved messages by their title in the language, never by the stored name', () => {
  expect(found('\u067e\u06cc\u0627\u0645')).toEqual([2])
  useLangStore.setState({ lang: 'en' })
  expect(found('saved')).toEqual([2])
})

test('keeps the pictures of an album together, apart from the first and from every other copy', () => {
  const sent = ['a', 'a', null, 'b'].map((albumId, id) => aMessage({ id: id + 1, albumId }))
  const [one, two, none, other] = copiesOf(sent).map(({ albumId }) => albumId)
  expect([two, none]).toEqual([one, null])
  expect(new Set(['a', 'b', one, other, copiesOf(sent)[0]?.albumId]).size).toBe(5)
})
