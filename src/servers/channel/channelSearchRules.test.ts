import { expect, test } from 'vitest'
import { hitsOf, matchSnippet, searchErrorKey, searchQueryOf } from './channelSearchRules'

test('a query is trimmed and cut by characters', () => {
  expect(searchQueryOf('   ')).toBe('')
  expect(searchQueryOf(` ${'😀'.repeat(101)}`)).toBe('😀'.repeat(100))
  expect(searchQueryOf(`${'a'.repeat(99)} b`)).toBe('a'.repeat(99))
})

test('hits that nobody could be led to are left out', () => {
  const hit = { id: '12', content: 'Hi', createdAt: '2027-01-01 10:00:00', senderId: 3, senderName: 'Sara' }
  const broken = [{ ...hit, id: 0 }, { ...hit, id: -1 }, { ...hit, id: 1.5 }, { ...hit, content: null }, null]
  expect(hitsOf([...broken, hit, { id: 13, content: '' }])).toEqual([
    { ...hit, id: 12 },
    { id: 13, content: '', createdAt: '', senderId: 0, senderName: '' },
  ])
  expect(hitsOf({ error: 'no' })).toEqual([])
})

test('only too many searches have words of their own', () => {
  expect([429, 500, undefined].map(searchErrorKey)).toEqual([
    'channel.searchRate',
    'channel.searchFailed',
    'channel.searchFailed',
  ])
})

const long = 'x'.repeat(30)

test.each([
  ['Hello   World', 'world', { before: 'Hello ', match: 'World', after: '' }],
  ['Hello World', '', { before: 'Hello World', match: '', after: '' }],
  ['École', 'école', { before: 'École', match: '', after: '' }],
  // Capital letters that grow longer when they are made small move nothing.
  ['İİİ Tea time', 'tea', { before: 'İİİ ', match: 'Tea', after: ' time' }],
  [`${long} ${long} tea!`, 'tea', { before: `…${'x'.repeat(8)} ${long} `, match: 'tea', after: '!' }],
  [`😀${'x'.repeat(39)}tea`, 'tea', { before: `😀${'x'.repeat(39)}`, match: 'tea', after: '' }],
  [`y😀${'x'.repeat(39)}tea`, 'tea', { before: `…😀${'x'.repeat(39)}`, match: 'tea', after: '' }],
])('what is shown of "%s" when "%s" was found', (content, query, parts) => {
  expect(matchSnippet(content, query)).toEqual(parts)
})
