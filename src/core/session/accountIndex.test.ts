import { describe, expect, it } from 'vitest'
import {
  type AccountIndex,
  accountName,
  activateAccount,
  addAccount,
  EMPTY_INDEX,
  launchPlan,
  mostRecent,
  needsRenewal,
  parseIndex,
  removeFromIndex,
  RENEW_AFTER_MS,
  serializeIndex,
} from './accountIndex'

const five: AccountIndex = { active: 2, ids: [1, 2, 3, 4, 5], used: { 1: 10, 2: 50, 3: 50, 4: 20 } }

describe('the stored index', () => {
  it('keeps the first five valid ids and what belongs to them', () => {
    const text = JSON.stringify({
      ids: [3, '3', 3.5, -1, 0, 'x', 4, 5, 6, 7, 8],
      active: 8,
      used: { 3: 7, 8: 9, 4: 'soon' },
    })
    expect(parseIndex(text)).toEqual({ active: null, ids: [3, 4, 5, 6, 7], used: { 3: 7 } })
  })

  it.each([null, '', '[1]', '7', '{}', '<html>', '{"ids":5}'])('finds none in %s', (text) => {
    expect(parseIndex(text)).toBeNull()
  })

  it('reads what it wrote', () => {
    expect(parseIndex(serializeIndex(five))).toEqual(five)
  })
})

describe('changes', () => {
  it('refuses a sixth account, yet brings a held one to the front', () => {
    const refused = addAccount(five, 6, 99)
    expect(refused).toEqual({ index: five, refused: 'full' })
    expect(refused.index).toBe(five)
    expect(addAccount(five, 4, 99).index).toMatchObject({ active: 4, ids: five.ids, used: { 4: 99 } })
  })

  it('gives the very same index when nothing changes', () => {
    expect(activateAccount(five, 6, 99)).toBe(five)
    expect(activateAccount(EMPTY_INDEX, null, 99)).toBe(EMPTY_INDEX)
    expect(removeFromIndex(five, 6)).toBe(five)
    expect(activateAccount(five, 2, 99)).not.toBe(five)
  })

  it('forgets all of a removed account', () => {
    expect(removeFromIndex(five, 2)).toEqual({
      active: null,
      ids: [1, 3, 4, 5],
      used: { 1: 10, 3: 50, 4: 20 },
    })
  })

  it('takes the later of two accounts used at the same time', () => {
    expect(mostRecent(five)).toBe(3)
    expect(mostRecent(five, 3)).toBe(2)
    expect(mostRecent({ ...five, used: {} })).toBe(5)
    expect(mostRecent({ active: 1, ids: [1], used: {} }, 1)).toBeNull()
  })
})

it('renews a token from its seventh day on, and one that hides its age', () => {
  const issued = 1_700_000_000
  const token = `x.${Buffer.from(JSON.stringify({ iat: issued })).toString('base64url')}.y`
  expect(needsRenewal(token, issued * 1000 + RENEW_AFTER_MS - 1)).toBe(false)
  expect(needsRenewal(token, issued * 1000 + RENEW_AFTER_MS)).toBe(true)
  for (const odd of [null, 'plain', 'a.*.c', 'a.e30.c']) expect(needsRenewal(odd, 0)).toBe(true)
})

it.each([
  ['2', { kind: 'here' }],
  [undefined, { kind: 'here' }],
  [5, { kind: 'switch', to: 5 }],
  [9, { kind: 'drop' }],
])('a notice for account %s', (account, plan) => {
  expect(launchPlan(account, 2, five.ids)).toEqual(plan)
})

it('names an account by its username when the name is blank', () => {
  expect(accountName({ displayName: '  ', username: 'sara' })).toBe('\u2068@sara\u2069')
  expect(accountName({ displayName: ' ', username: '' })).toBe('')
  expect(accountName(null)).toBe('')
})
