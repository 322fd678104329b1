import { describe, expect, it } from 'vitest'
import type { Mention } from '@/core/protocol'
import {
  insertMention,
  mentionCandidates,
  mentionLabel,
  mentionPillColors,
  mentionQuery,
  mentionSegments,
  mentionsMe,
  mentionToken,
  type MentionMember,
} from './mentionRules'

describe('mentionQuery', () => {
  it.each([
    ['hi @ali', undefined, { start: 3, end: 7, query: 'ali' }],
    ['hi @ali', 4, { start: 3, end: 4, query: '' }],
    ['@', undefined, { start: 0, end: 1, query: '' }],
    ['😀@علی', undefined, { start: 2, end: 6, query: 'علی' }],
    [`@${'a'.repeat(32)}`, 99, { start: 0, end: 33, query: 'a'.repeat(32) }],
    [`@${'a'.repeat(33)}`, undefined, null],
    ['me@site.org', undefined, null],
    ['@@', undefined, null],
    ['hi @ali there', undefined, null],
  ])('%s at %s', (text, caret, found) => expect(mentionQuery(text, caret)).toEqual(found))
})

let nextId = 1
const member = (name: string, username = `user${nextId}`, online = false): MentionMember => ({
  id: nextId++,
  username,
  name,
  avatar: null,
  online,
})
const role = (name: string, more = {}) => ({
  id: nextId++,
  name,
  color: '',
  mentionable: true,
  isDefault: false,
  ...more,
})
const tokens = (options: Parameters<typeof mentionCandidates>[0]) =>
  mentionCandidates(options).map(mentionToken)

describe('mentionCandidates', () => {
  it('ranks by how the name fits, then who is there, then by name', () => {
    const members = [
      member('Khalil', 'khalil'),
      member('Mo', 'mohammad_ali'),
      member('Ali Zand', 'zand'),
      member('Ali Reza', 'reza'),
      member('Ali Here', 'here1', true),
      member('Sara', 'sara'),
    ]
    expect(tokens({ query: 'ALI', members })).toEqual([
      '@here1',
      '@reza',
      '@zand',
      '@mohammad_ali',
      '@khalil',
    ])
  })

  it('reads Persian and Arabic letters as one', () => {
    const members = [member('علي', 'arabic'), member('علی', 'persian')]
    expect(tokens({ query: 'علی', members })).toHaveLength(2)
    expect(tokens({ query: 'علي', members })).toHaveLength(2)
  })

  it('keeps places for words and roles', () => {
    const members = Array.from({ length: 10 }, () => member('x'))
    const roles = Array.from({ length: 5 }, (_, i) => role(`role${i}`))
    const rows = mentionCandidates({ members, roles, everyone: true })
    expect(rows.map(({ kind }) => kind)).toEqual([
      ...Array<string>(4).fill('user'),
      ...Array<string>(3).fill('role'),
      ...Array<string>(2).fill('special'),
    ])
    expect(tokens({ query: 'h', everyone: true })).toEqual(['@here'])
  })

  it('offers only roles that may be mentioned', () => {
    const roles = [role('Open'), role('Closed', { mentionable: false }), role('All', { isDefault: true })]
    expect(tokens({ roles })).toEqual(['@Open'])
    expect(tokens({ roles, anyRole: true })).toEqual(['@Open', '@Closed'])
  })
})

it('puts one blank behind what it inserts', () => {
  expect(insertMention('hi @a there', { start: 3, end: 5 }, '@ali')).toEqual({
    text: 'hi @ali there',
    caret: 7,
  })
  expect(insertMention('hi @a', { start: 3, end: 5 }, '@ali')).toEqual({ text: 'hi @ali ', caret: 8 })
})

describe('stored mentions', () => {
  const ali: Mention = { o: 3, l: 4, n: 'ali', u: 7 }

  it('cut the text, and wrong ones are passed over', () => {
    const wrong = [
      { ...ali, o: 4 },
      { ...ali, l: 1 },
      { ...ali, l: 99 },
      { ...ali, l: 5 },
      null as unknown as Mention,
    ]
    expect(mentionSegments('hi @ali!', { mentions: [...wrong.slice(0, 3), ali, ...wrong.slice(3)] })).toEqual(
      [{ text: 'hi ' }, { text: '@ali', mention: ali }, { text: '!' }],
    )
    expect(mentionSegments('hi', null)).toEqual([{ text: 'hi' }])
    expect(mentionSegments('', null)).toEqual([])
  })

  it.each([
    [{ ...ali, u: '7' as unknown as number }, true],
    [{ o: 0, l: 4, n: '', e: 'here' as const }, true],
    [{ o: 0, l: 4, n: 'dev', r: 3 }, true],
    [{ o: 0, l: 4, n: 'dev', r: 4 }, false],
    [{ ...ali, u: 8 }, false],
  ])('may mean me (%j)', (mention, isMe) => expect(mentionsMe({ mentions: [mention] }, 7, [3])).toBe(isMe))

  it('show the name that the user knows someone by', () => {
    expect(mentionLabel(ali, () => 'Ali R.')).toBe('@Ali R.')
    expect(mentionLabel(ali, () => '')).toBe('@ali')
    expect(mentionLabel({ o: 0, l: 4, n: '', e: 'here' })).toBe('@here')
  })

  it('take the colour of a role', () => {
    const dev = { o: 0, l: 4, n: 'dev', r: 3, c: ' #F0a ' }
    expect(mentionPillColors(dev, false, '#3ee6c8')).toEqual({
      color: '#ff00aa',
      backgroundColor: 'rgba(255,0,170,0.18)',
    })
    expect(mentionPillColors({ ...ali, c: '#f0a' }, false, '#3ee6c8').color).toBe('#3ee6c8')
    expect(mentionPillColors({ ...dev, c: 7 as never }, false, '#3ee6c8').color).toBe('#3ee6c8')
    expect(mentionPillColors(dev, true, '#3ee6c8').color).toBeUndefined()
  })
})
