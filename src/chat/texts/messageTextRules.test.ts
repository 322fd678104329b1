import { describe, expect, it } from 'vitest'
import { aMessage } from '@/messaging/testRecords'
import { bigEmojiCount, decodeEmojiTokens, mediaCaption, splitEmojis } from './messageTextRules'

const CAT = '123456789012345679'
const known = { [CAT]: { n: 'cat', a: true }, 7: { n: '', a: false } }

describe('emoji of a server', () => {
  it('are cut out where the message knows them', () => {
    expect(splitEmojis(`hi <:old:${CAT}><:gone:5>!`, known)).toEqual([
      { kind: 'text', text: 'hi ' },
      { kind: 'emoji', id: CAT, name: 'cat', animated: true },
      { kind: 'text', text: ':gone:!' },
    ])
    expect(splitEmojis('<a:ok:7>', known)).toEqual([{ kind: 'emoji', id: '7', name: 'ok', animated: false }])
    expect(splitEmojis('<:ok:7> <:x:7>', null)).toEqual([{ kind: 'text', text: ':ok: <:x:7>' }])
    expect(splitEmojis(null, known)).toEqual([])
  })

  it.each([
    ['<:ok:7> <:ok:7>', 2],
    ['<:ok:7><:ok:7><:ok:7><:ok:7>', 0],
    ['<:ok:7>!', 0],
    ['😀', 0],
  ])('make %s large by %i', (text, count) => expect(bigEmojiCount(splitEmojis(text, known))).toBe(count))

  it('are words in a preview', () => expect(decodeEmojiTokens('a <a:ok:7>')).toBe('a :ok:'))
})

it.each([
  [{ type: 'image' as const, content: 'view.jpg ', fileName: 'view.jpg' }, true, ''],
  [{ type: 'image' as const, content: 'A view', fileName: 'view.jpg' }, true, 'A view'],
  [{ type: 'image' as const, content: 'A view' }, false, ''],
  [{ type: 'image' as const, content: 'A view', albumId: 'a' }, false, 'A view'],
  [{ type: 'text' as const, content: 'A view' }, true, ''],
])('captions %j', (fields, contentIsCaption, caption) => {
  expect(mediaCaption(aMessage({ id: 1, ...fields }), contentIsCaption)).toBe(caption)
})
