import { expect, it } from 'vitest'
import { safeFileName } from './safeFileName'

it.each([
  ['گزارش نیم‌سال.pdf', 'گزارش نیم‌سال.pdf'],
  ['../../data/secret.txt', 'secret.txt'],
  ['C:\\Windows\\run.bat', 'run.bat'],
  ['.hidden', 'hidden'],
  ['photo\u202Egpj.exe', 'photogpj.exe'],
  ['a\u0000b\n.txt', 'ab.txt'],
  ['../..', 'tavik-file'],
  [`${'ب'.repeat(300)}.pdf`, `${'ب'.repeat(118)}.pdf`],
  ['😀'.repeat(300), '😀'.repeat(60)],
])('stores %j as %j', (name, safe) => expect(safeFileName(name, 'file')).toBe(safe))
