import { expect, it } from 'vitest'
import type { Contact } from '@/core/protocol'
import { contactsCard, foundFromStore, foundModel, maskPhone, shouldOfferIntro } from './contactsIntroRules'
import type { PhoneBookEntry } from './phoneBookRules'

const entry = (key: string, firstName: string): PhoneBookEntry => ({
  key,
  firstName,
  lastName: '',
  label: firstName,
})
const book = [
  entry('k1', 'Reza'),
  entry('k2', 'Ali'),
  entry('k3', 'Ali work'),
  entry('k4', 'Mina'),
  entry('k5', 'Omid'),
]
const sent = book.map(({ key, firstName }) => ({ phone: key, firstName, lastName: '' }))

it('finds one person for all their numbers, and leaves out what the service has put off', () => {
  const match = (i: number, userId: number, name: string) => ({ i, userId, name, avatar: null })
  const onTavik = [
    match(0, 1, 'Reza'),
    match(1, 2, 'Ali K'),
    match(2, 2, 'Ali K'),
    match(9, 3, 'x'),
    match(3, 0, 'x'),
  ]
  const found = foundModel({ onTavik, deferred: 1 }, book, sent)
  expect(found.onTavik.map(({ name, own }) => [name, own])).toEqual([
    ['Ali', 'Ali K'],
    ['Reza', null],
  ])
  expect(found.notOnTavik.map(({ key }) => key)).toEqual(['k4'])
  expect(foundModel({ deferred: 99 }, book, sent).notOnTavik).toEqual([])
  expect(foundModel({ deferred: -1 }, book, sent).notOnTavik).toEqual(book)
})

it('finds the same in the contacts that are held', () => {
  const rows = [
    { userId: 2, firstName: 'Ali', ownName: ' Ali ', avatar: '' },
    { userId: null, firstName: 'Nobody' },
  ] as Contact[]
  const found = foundFromStore(rows, book, { k2: 2, k3: 2 })
  expect(found.onTavik).toEqual([{ userId: 2, name: 'Ali', own: null, avatar: null }])
  expect(found.notOnTavik.map(({ key }) => key)).toEqual(['k1', 'k4', 'k5'])
})

it('asks for what is missing, first things first', () => {
  const all = { permission: 'granted', consented: true, loaded: true, syncOn: true } as const
  expect(contactsCard({ ...all, permission: 'blocked', consented: false })).toBe('blocked')
  expect(contactsCard({ ...all, consented: false, syncOn: false })).toBe('allow')
  expect(contactsCard({ ...all, syncOn: false })).toBe('syncOff')
  expect(contactsCard({ ...all, syncOn: false, loaded: false })).toBeNull()
})

it('offers the introduction only to who can use it now', () => {
  const facts = { seen: false, gate: false, inCall: false, appFromNotification: false, available: true }
  expect(shouldOfferIntro(1, facts)).toBe(true)
  expect(shouldOfferIntro(0, facts)).toBe(false)
  for (const [fact, value] of Object.entries(facts))
    expect(shouldOfferIntro(1, { ...facts, [fact]: !value })).toBe(false)
})

it('hides the middle of a number', () => {
  expect(maskPhone('+989121234567')).toBe('+98 912 \u2022\u2022\u2022 4567')
  expect(maskPhone('Sara')).toBe('Sara')
})
