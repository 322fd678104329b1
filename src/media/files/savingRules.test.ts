import { expect, it } from 'vitest'
import { saveNameOf } from './savingRules'

it.each([
  ['photo.jpg', '/uploads/x.webp', 'image', 'photo.webp'],
  ['holiday.jpeg', '/uploads/x.jpg?v=2', 'image', 'holiday.jpeg'],
  ['report.docx', '/uploads/x.pdf', 'file', 'report.docx'],
  ['report', '/uploads/x.PDF', 'file', 'report.pdf'],
  [null, '/uploads/x.png#a/b', 'image', 'x.png'],
  [' ', 'https://a.example/', 'image', 'tavik-image'],
] as const)('saves %s of %s as %s', (name, url, kind, expected) => {
  expect(saveNameOf(name, url, kind)).toBe(expected)
})
