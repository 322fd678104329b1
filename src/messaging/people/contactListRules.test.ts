import { describe, expect, it } from 'vitest'
import type { Contact } from '@/core/protocol'
import { ApiError } from '@/core/service/apiError'
import { contactRefusal, isFresh, searchContacts, sortContacts } from './contactListRules'

const NOW = Date.UTC(2025, 0, 20, 12)
const contact = (firstName: string, more: Partial<Contact> = {}) =>
  ({ firstName, phone: '+98912', ...more }) as Contact

it.each([
  ['2025-01-14 12:00:00', true],
  ['2025-01-12 12:00:00', false],
  ['2025-01-20 12:00:30', true],
  ['2025-01-20 12:02:00', false],
  [null, false],
])('who joined at %s is new: %s', (joinedAt, fresh) => {
  expect(isFresh(contact('a', { joinedAt }), NOW)).toBe(fresh)
})

it('orders by news, presence, last sight and name', () => {
  const sorted = sortContacts(
    [
      contact('Ali 10'),
      contact('ali 2'),
      contact('seen', { lastSeen: '2025-01-20 11:00:00' }),
      contact('online', { isOnline: true }),
      contact('joined first', { joinedAt: '2025-01-18 12:00:00' }),
      contact('joined last', { joinedAt: '2025-01-19 12:00:00' }),
    ],
    NOW,
  )
  expect(sorted.map(({ firstName }) => firstName)).toEqual([
    'joined last',
    'joined first',
    'online',
    'seen',
    'ali 2',
    'Ali 10',
  ])
})

describe('search', () => {
  it('looks into names, not into a number that stands for one', () => {
    const contacts = [contact('Sara'), contact('+98912'), contact('Dad')]
    const shown = ({ firstName }: Contact) => ({ name: firstName, own: firstName === 'Dad' ? 'Saeed' : null })
    expect(searchContacts(contacts, 'SA', shown).map(({ firstName }) => firstName)).toEqual(['Sara', 'Dad'])
    expect(searchContacts(contacts, '912', shown)).toEqual([])
    expect(searchContacts(contacts, '  ', shown)).toEqual(contacts)
  })
})

const refusal = (status: number, code: string | null, data: object = {}) =>
  new ApiError('x', status, code, null, data)

it.each([
  [new Error('x'), { key: 'common.error' }],
  [refusal(400, 'limit', { error: 'invalid_phone' }), { key: 'contacts.badPhone' }],
  [refusal(400, 'limit'), { key: 'contacts.full' }],
  [refusal(429, 'limit', { retryAfterS: 7200 }), { key: 'contacts.waitMin', n: 120 }],
  [refusal(429, 'limit', { retryAfterS: 7201 }), { key: 'contacts.waitHours', n: 3 }],
  [refusal(429, null), { key: 'contacts.tooFast' }],
  [refusal(404, 'contacts_off'), { key: 'contacts.off' }],
  [refusal(404, null), { key: 'contacts.gone' }],
  [refusal(500, null), { key: 'common.error' }],
])('words the refusal %#', (failure, text) => {
  expect(contactRefusal(failure)).toEqual(text)
})
