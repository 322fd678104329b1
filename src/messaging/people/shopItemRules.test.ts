import { expect, it } from 'vitest'
import type { WornState } from '@/core/protocol'
import { applyWorn, shopIsNew, shopOffered, wornFromList, wornItemOf } from './shopItemRules'

const reply = {
  worn: { 1: { d: 10, e: '11' }, 2: { d: 0 }, 3: 'all', me: { d: 10 } },
  items: {
    10: { k: 'deco', s: '/uploads/hat.webp' },
    11: { k: 'plate', s: '/uploads/plate.webp' },
    12: { k: 'deco', s: 'https://elsewhere.example/x.webp' },
    13: { k: 'toString', s: '/uploads/x.webp' },
    14: null,
  },
} as unknown as WornState

it('keeps what it understands of a reply', () => {
  const state = wornFromList(reply)
  expect(state.worn).toEqual({ 1: { d: 10, e: 11 } })
  expect(Object.keys(state.items)).toEqual(['10', '11'])
  expect(wornFromList(null)).toEqual({ worn: {}, items: {} })
})

it('shows an item only in the slot of its kind', () => {
  const state = wornFromList(reply)
  expect(wornItemOf(state, 1, 'deco')?.s).toBe('/uploads/hat.webp')
  expect(wornItemOf(state, 1, 'effect')).toBeNull()
  expect(wornItemOf(state, null, 'deco')).toBeNull()
})

it('takes the change of one user', () => {
  const state = wornFromList(reply)
  const change = { userId: 2, worn: { p: 20 }, items: { 20: { k: 'plate', s: '/uploads/p.webp' } } }
  const next = applyWorn(state, change)
  expect(wornItemOf(next, 2, 'plate')?.s).toBe('/uploads/p.webp')
  expect(next.worn[1]).toBe(state.worn[1])
  expect(applyWorn(next, { userId: 2, worn: { d: 0 } }).worn).toEqual(state.worn)
  expect(applyWorn(state, { userId: 0, worn: { d: 10 } })).toBe(state)
})

it('hides the shop from installs by the Play store, and its novelty after a while', () => {
  expect([
    shopOffered(true, null),
    shopOffered(true, 'com.android.vending'),
    shopOffered(false, null),
  ]).toEqual([true, false, false])
  expect([shopIsNew(Date.UTC(2026, 11, 14, 23, 59, 59)), shopIsNew(Date.UTC(2026, 11, 15))]).toEqual([
    true,
    false,
  ])
})
