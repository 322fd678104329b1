import { expect, it } from 'vitest'
import { allMatches } from './allMatches'

it('finds every match with the names of its groups, and comes to an end', () => {
  const pattern = /(?<word>[a-z]+)(?<digit>\d)?/g
  const found = () =>
    allMatches('ab1 c', pattern).map(({ index, groups }) => [index, groups?.word, groups?.digit])
  expect([found(), found()]).toEqual(
    Array(2).fill([
      [0, 'ab', '1'],
      [4, 'c', undefined],
    ]),
  )
  expect(allMatches('aab', /a*/g).map(([match]) => match)).toEqual(['aa', '', ''])
})
