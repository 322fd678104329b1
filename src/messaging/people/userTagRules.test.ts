import { expect, it } from 'vitest'
import type { Badges } from '@/core/protocol'
import { applyBadgeChange, badgesFromList, NO_TAGS, tagsOf } from './userTagRules'

const reply = {
  badges: { 1: ['dev', 'plus', 'dev', '', 'x'.repeat(41)], 2: [], 0: ['plus'], me: ['plus'], 3: 'plus' },
  defs: [
    { id: 'dev', tag: 'A rather long developer', color: 'red' },
    { id: 'admin', tag: 'BOSS', color: '#7c3aed' },
    { id: 'old', tag: '', color: '#7c3aed' },
    null,
  ],
} as unknown as Badges

it('keeps what it understands of a reply', () => {
  const state = badgesFromList(reply)
  expect(state.holders).toEqual({ 1: ['dev', 'plus'] })
  expect(state.defs).toEqual([{ id: 'dev', tag: 'A rather long ', color: '#475569' }])
  expect(badgesFromList(null)).toEqual({ holders: {}, defs: [] })
})

it('lists built-in tags first, and the same list while nothing changes', () => {
  const state = badgesFromList(reply)
  const tags = tagsOf(state, 1)
  expect(tags.map(({ id }) => id)).toEqual(['plus', 'dev'])
  expect(tagsOf(applyBadgeChange(state, { userId: 2, badges: ['dev'] }), 1)).toBe(tags)
  expect(tagsOf({ ...state, defs: [] }, 1)).toHaveLength(1)
  expect(tagsOf(state, 2)).toBe(NO_TAGS)
})

it('takes changes of one user', () => {
  const state = badgesFromList(reply)
  expect(applyBadgeChange(state, { userId: 1, badges: [] }).holders).toEqual({})
  for (const bad of [null, {}, { userId: 0 }, { userId: 'me', badges: ['dev'] }]) {
    expect(applyBadgeChange(state, bad)).toBe(state)
  }
})
