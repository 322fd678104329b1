import { expect, test } from 'vitest'
import { insertAt } from '@/chat/emoji/emojiTextRules'
import { createDraft, isBlank } from './composerDraft'

function setUp() {
  const typing: boolean[] = []
  const texts: string[] = []
  let now = 10_000
  const draft = createDraft(
    { onText: (text) => texts.push(text), onTyping: (on) => typing.push(on) },
    () => now,
  )
  const type = (text: string) => draft.write(text, null)
  const textNow = () => draft.store.getState().text
  return { draft, typing, texts, type, textNow, wait: (ms: number) => (now += ms) }
}

test('typing is told every three seconds, and each time that nothing is left', () => {
  const { typing, type, wait } = setUp()
  type('a')
  wait(2000)
  type('ab')
  expect(typing).toEqual([true])
  wait(1100)
  type('abc')
  type('')
  type('')
  expect(typing).toEqual([true, true, false, false])
  type(' ')
  expect(typing.at(-1)).toBe(true)
})

test('after a send the next letter tells at once', () => {
  const { draft, typing, texts, type } = setUp()
  type('hi')
  draft.clear()
  expect([typing, texts]).toEqual([[true], ['hi', '']])
  type('a')
  expect(typing).toEqual([true, true])
})

test('a cancelled edit brings the draft back without a word', () => {
  const { draft, texts, type, textNow } = setUp()
  type('see you')
  draft.edit('old')
  draft.edit('other')
  expect(textNow()).toBe('other')
  draft.endEdit()
  expect(textNow()).toBe('see you')
  expect(texts).toEqual(['see you'])
})

test('a saved edit brings the draft back once, and is not typed', () => {
  const { draft, typing, texts, type, textNow } = setUp()
  type('see you')
  draft.edit('old')
  type('new')
  draft.endEdit(true)
  draft.endEdit()
  expect(textNow()).toBe('see you')
  expect(texts).toEqual(['see you', 'new', 'see you'])
  expect(typing).toEqual([true])
})

test('what follows within a frame builds on what came before', () => {
  const { draft, type, textNow } = setUp()
  type('ab')
  draft.select({ start: 1, end: 1 })
  for (const emoji of ['🍎', '🚗']) {
    const { text, selection } = draft.store.getState()
    draft.put(insertAt(text, selection, emoji))
  }
  expect(textNow()).toBe('a🍎🚗b')
})

test.each([
  ['', true],
  [' \n\t', true],
  [' \u200c\u200f\ufeff', true],
  ['\u200c.', false],
  ['👩\u200d🚀', false],
])('takes %j for no message: %s', (text, expected) => {
  expect(isBlank(text)).toBe(expected)
})
