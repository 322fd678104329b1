import { expect, it } from 'vitest'
import type { CallInvite } from '@/core/protocol'
import { chipState, incomingDecision, outgoingRingOutcome, pushRtt, rejectedPlan, rttOf } from './callRules'
import { routeRows } from './routeRules'

const invites = (...states: CallInvite['state'][]) => states.map((state, userId) => ({ userId, state }))

it.each([
  [invites('expired', 'ringing'), null],
  [invites('expired', 'answered'), null],
  [invites('expired', 'declined'), 'no_answer'],
  [invites('declined'), 'declined'],
  [[], null],
])('ends a call that rings out only when nobody can answer any more', (list, outcome) => {
  expect(outgoingRingOutcome(list)).toBe(outcome)
})

it('ends the call on a refusal only while it rings out, and without a word when the service ended it', () => {
  expect(rejectedPlan('busy', 'outgoing')).toEqual({ leave: 'hangup', notice: 'busy' })
  expect(rejectedPlan('declined', 'active')).toEqual({ leave: 'stay', notice: 'declined' })
  expect(rejectedPlan('blocked', 'outgoing')).toEqual({ leave: 'local', notice: 'blocked' })
})

it.each([
  ['during another call', {}, 'ring'],
  ['for this very call', { inThisCall: true }, 'ignore'],
  ['once more', { ringingFor: 1 }, 'ignore'],
  ['while another rings', { ringingFor: 2 }, 'busy'],
  ['of a group while another rings', { ringingFor: 2, isGroup: true }, 'ignore'],
  ['that was chosen while another rings', { ringingFor: 2, isChosen: true }, 'ring'],
  ['that was chosen, once more', { ringingFor: 1, isChosen: true }, 'ignore'],
])('decides on a ring %s', (_name, more, decision) => {
  const ring = { inThisCall: false, ringingFor: null, conversationId: 1, isGroup: false, isChosen: false }
  expect(incomingDecision({ ...ring, ...more })).toBe(decision)
})

it('shows the ping only of somebody who is there', () => {
  expect(chipState({ state: 'connected', ping: 30 })).toBe('ping')
  expect(chipState({ state: 'reconnecting', ping: 30 }, true)).toBe(null)
  expect(chipState({ state: 'connected', ping: null, ringing: true })).toBe('ringing')
})

it('takes the middle of the last three round trips', () => {
  const samples = [30, 10, -5, Infinity, 20, 40.4].reduce(pushRtt, [])
  expect(samples).toEqual([10, 20, 40])
  expect([rttOf(samples), rttOf([30, 10]), rttOf([])]).toEqual([20, 10, null])
})

it('lists each kind of device once, in one order', () => {
  const routes = [
    { kind: 'bluetooth', name: ` ${'x'.repeat(50)}` },
    { kind: 'bluetooth', name: 'second' },
    { kind: 'hologram', name: '' },
    { kind: 'speaker' },
  ]
  expect(routeRows(routes, 'bluetooth')).toEqual([
    { kind: 'speaker', name: '', current: false },
    { kind: 'bluetooth', name: 'x'.repeat(40), current: true },
  ])
})
