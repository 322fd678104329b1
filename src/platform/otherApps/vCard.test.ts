import { expect, test } from 'vitest'
import { readVCards } from './vCard'

const card = (...lines: string[]) => ['BEGIN:VCARD', ...lines, 'END:VCARD', ''].join('\r\n')

test.each([
  [
    'a phone of today',
    card('VERSION:3.0', 'N:محمدی;سارا;;;', 'FN:سارا محمدی', 'item1.TEL;TYPE=CELL:0912 111 0001'),
    { firstName: 'سارا', lastName: 'محمدی', name: 'سارا محمدی', numbers: ['0912 111 0001'] },
  ],
  [
    'an old phone',
    card(
      'N;CHARSET=UTF-8;ENCODING=QUOTED-PRINTABLE:;=D8=B3=D8=A7=D8=B1=',
      '=D8=A7;;;',
      'TEL;CELL:09121110001',
      'TEL;HOME:02188',
    ),
    { firstName: 'سارا', lastName: '', name: '', numbers: ['09121110001', '02188'] },
  ],
  [
    'an address book',
    card('FN:Clarke\\, Em', ' ma', 'TEL;VALUE=uri:tel:+98-912-111-0005', 'PHOTO;ENCODING=b:AAAA', ' BBBB='),
    { firstName: '', lastName: '', name: 'Clarke, Emma', numbers: ['+98-912-111-0005'] },
  ],
])('reads a contact from %s', (_, text, person) => {
  expect(readVCards(text + text)).toEqual([person, person])
})

test('a file of another kind holds nobody', () => {
  expect(readVCards('name,phone\nSara,0912')).toEqual([])
})
