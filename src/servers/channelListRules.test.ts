import { expect, test } from 'vitest'
import type { Channel, VoicePerson } from '@/core/protocol'
import { group, listRows, withChanges } from './channelListRules'

const channel = (id: number, sectionId: number | null, position: number, type = 'text') =>
  ({ id, sectionId, position, type }) as Channel
const sections = [
  { id: 2, name: 'Talk', position: 1 },
  { id: 1, name: 'Start', position: 0 },
  { id: 3, name: 'Empty', position: 2 },
]
const grouped = group(sections, [
  channel(11, 1, 5),
  channel(10, 1, 2),
  channel(20, 2, 0, 'voice'),
  channel(30, 99, 1),
  channel(31, null, 0),
])
const person = (userId: number) => ({ userId }) as VoicePerson
const rowsWith = (userIds: number[], folded = {}) => listRows(grouped, folded, { 20: userIds.map(person) })
const keys = (rows: ReturnType<typeof rowsWith>) =>
  rows.map((row) => row.key + (row.kind === 'person' && row.change ? `:${row.change}` : '')).join(' ')

test('channels stand under their categories, strays above all of them', () => {
  expect(keys(rowsWith([5]))).toBe('c31 c30 s1 c10 c11 s2 c20 p20-5 s3')
  expect(keys(rowsWith([5], { 2: true }))).toBe('c31 c30 s1 c10 c11 s2 s3')
})

test('who gets up stays for a moment, who sits down is marked', () => {
  const before = rowsWith([5, 6])
  const tail = (rows: ReturnType<typeof rowsWith>) => keys(rows).split('s2 ')[1]
  expect(tail(withChanges(before, rowsWith([6, 7])))).toBe('c20 p20-5:leaving p20-6 p20-7:coming s3')
  expect(tail(withChanges(before, rowsWith([])))).toBe('c20 p20-5:leaving p20-6:leaving s3')
  expect(tail(withChanges(before, rowsWith([5, 6], { 2: true })))).toBe('s3')
  const same = rowsWith([5, 6])
  expect(withChanges(before, same)).toBe(same)
})
