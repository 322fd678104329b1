import { expect, test } from 'vitest'
import type { Contact } from '@/core/protocol'
import type { PhoneBookEntry } from '@/messaging/people/phoneBookRules'
import { contactItems, findInvitees, itemOffsets, shownContacts } from './contactItemRules'

const NOW = Date.UTC(2025, 0, 10)
const row = (id: number, more: Partial<Contact> = {}): Contact => ({
  id,
  userId: id,
  phone: `+98912000000${id}`,
  firstName: `F${id}`,
  lastName: '',
  ownName: null,
  avatar: null,
  isOnline: false,
  status: 'offline',
  lastSeen: null,
  joinedAt: null,
  source: 'manual',
  ...more,
})
const entry = (label: string): PhoneBookEntry => ({ key: label, firstName: label, lastName: '', label })
const people = (rows: Contact[], typed = '', lastSeenAt = {}) =>
  shownContacts(rows, {
    typed,
    names: { saved: { 1: 'F1', 2: 'F2' }, own: { 1: 'علي كریمی' } },
    lastSeenAt,
    now: NOW,
  })

test('who was heard of last comes first, and nobody stands behind a free number', () => {
  const rows = [
    row(1, { lastSeen: '2025-01-09 10:00:00' }),
    row(2, { lastSeen: '2025-01-08 10:00:00' }),
    row(3, { userId: null }),
    row(4, { isOnline: null }),
  ]
  expect(people(rows).map(({ contact }) => contact.id)).toEqual([1, 2, 4])
  const later = people(rows, '', { 2: '2025-01-09 11:00:00', 4: '2025-01-09 12:00:00' })
  expect(later.map(({ contact }) => [contact.id, contact.lastSeen])).toEqual([
    [2, '2025-01-09 11:00:00'],
    [1, '2025-01-09 10:00:00'],
    [4, null],
  ])
})

test('a search finds names in any way of writing, but no numbers', () => {
  const rows = [row(1, { ownName: 'علي كريمی' }), row(2)]
  const found = (typed: string) => people(rows, typed).map(({ contact }) => contact.id)
  expect([found('علی  کریمی'), found('f2'), found('0912')]).toEqual([[1], [2], []])
  expect(findInvitees([entry('Reza'), entry('Mina')], ' REZA')).toHaveLength(1)
})

test('the list offers to invite only where there is somebody to invite', () => {
  const kinds = (...args: Parameters<typeof contactItems>) => contactItems(...args).map(({ key }) => key)
  const shown = people([row(1)])
  expect(kinds(shown, [entry('R')], false)).toEqual(['add', 'invite', 'people', 'c1', 'invitees', 'R'])
  expect(kinds(shown, [], false)).toEqual(['add', 'people', 'c1'])
  expect(kinds(shown, [entry('R')], true)).toEqual(['people', 'c1', 'invitees', 'R'])
  expect(itemOffsets(contactItems(shown, [], false))).toEqual([0, 52, 88, 152])
})
