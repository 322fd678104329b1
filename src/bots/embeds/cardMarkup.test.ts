import { expect, it } from 'vitest'
import { blocksOf, inline } from './cardMarkup'

/** Each span as its kind and its words. */
const spans = (text: string) =>
  inline(text).map(({ kind, text, href }) => [kind, text, ...(href ? [href] : [])])

it.each([
  [
    '**a*b**',
    [
      ['text', '*'],
      ['i', 'a'],
      ['text', 'b**'],
    ],
  ],
  [
    '***word***',
    [
      ['text', '*'],
      ['b', 'word'],
      ['text', '*'],
    ],
  ],
  [
    'snake_case_name and _this_',
    [
      ['text', 'snake_case_name and '],
      ['i', 'this'],
    ],
  ],
  ['* not * this', [['text', '* not * this']]],
  [
    '[`x`](https://a.example/b)!',
    [
      ['link', 'x', 'https://a.example/b'],
      ['text', '!'],
    ],
  ],
  [
    'see https://a.example/b?c=d.',
    [
      ['text', 'see '],
      ['link', 'https://a.example/b?c=d', 'https://a.example/b?c=d'],
      ['text', '.'],
    ],
  ],
  ['[x](javascript:alert)', [['text', '[x](javascript:alert)']]],
])('spans of %j', (text, expected) => {
  expect(spans(text)).toEqual(expected)
})

it.each([
  ['a\n```js\nlet b\n```\nc', ['a', ['let b'], 'c']],
  ['``````', [['']]],
  ['a ```b', ['a ', '```b']],
])('blocks of %j', (text, expected) => {
  const blocks = blocksOf(text).map((block) =>
    block.kind === 'code' ? [block.text] : block.spans.map((span) => span.text).join(''),
  )
  expect(blocks).toEqual(expected)
})
