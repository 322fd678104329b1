import { expect, test } from 'vitest'
import type { User } from '@/core/protocol'
import { gateOf, withGate } from './accountGate'

const user = { id: 1, username: 'sara', mustChangePassword: false, needsContact: false } as User

test('the password comes before all other gates', () => {
  expect(gateOf({ mustChangePassword: true, awaitingApproval: true, needsContact: true })).toBe('password')
  expect(gateOf({ mustChangePassword: false, awaitingApproval: true, needsContact: true })).toBe('approval')
  expect(gateOf(null)).toBeNull()
})

test('a gate known already changes nothing', () => {
  const held = withGate(user, 'contact_required')
  expect(gateOf(held)).toBe('contact')
  expect(withGate(held, 'contact_required')).toBe(held)
})
