import { describe, expect, it } from 'vitest'
import { pickName, pickNameWithOwn, savedNameOf } from './nameRules'

const maps = {
  nicknames: { 1: ' Bibi ', 2: '  ' },
  saved: { 1: 'Sara Work', 2: 'Dad', 3: 'Ali K' },
  own: { 2: 'Reza', 3: null },
}

describe('pickName', () => {
  it.each([
    ['the nickname first', 1, 'sara', 'Sara', 'Bibi'],
    ['a nickname of blanks counts as none', 2, 'reza', 'Reza', 'Dad'],
    ['then the given name', 9, 'fallback', ' Mina ', 'Mina'],
    ['then the fallback as it is', 9, ' x ', ' ', ' x '],
  ])('%s', (_what, id, fallback, given, name) => {
    expect(pickName(id, fallback, maps, given)).toBe(name)
  })

  it('does without maps and without a person', () => {
    expect(pickName(1, '', {})).toBe('')
    expect(pickName(null, 'x', maps)).toBe('x')
  })
})

describe('pickNameWithOwn', () => {
  it.each([
    ['the fallback beside a nickname', 1, ' sara ', { name: 'Bibi', own: 'sara' }],
    ['nothing when both are the same', 1, ' Bibi', { name: 'Bibi', own: null }],
    ['their own name beside a saved one', 2, 'reza', { name: 'Dad', own: 'Reza' }],
    ['nothing when it is not known', 3, 'ali', { name: 'Ali K', own: null }],
    ['nothing beside the fallback', 9, 'ali', { name: 'ali', own: null }],
  ])('%s', (_what, id, fallback, names) => {
    expect(pickNameWithOwn(id, fallback, maps)).toEqual(names)
  })
})

it('names a contact by its number when it has no name', () => {
  expect(savedNameOf({ firstName: ' Ali ', lastName: 'K', phone: '+98912' })).toBe('Ali K')
  expect(savedNameOf({ firstName: ' ', lastName: undefined, phone: ' +98912 ' })).toBe('+98912')
  expect(savedNameOf(null)).toBe('')
})
