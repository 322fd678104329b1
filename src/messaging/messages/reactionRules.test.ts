import { describe, expect, it } from 'vitest'
import type { Message, ReactionCount } from '@/core/protocol'
import { aMessage } from '@/messaging/testRecords'
import {
  applyReactionEvent,
  serverEmojiOf,
  serverEmojiPath,
  toggleMine,
  withReactionCounts,
} from './reactionRules'

const served = (reactions: unknown) => ({ ...aMessage({ id: 1 }), reactions }) as Message
const read = (reactions: unknown) => withReactionCounts(served(reactions)).reactionCounts

describe('reading a list of the service', () => {
  it('takes the first of each kind that counts something', () => {
    const items = [
      { e: ' 👍 ', n: 2.7, me: 'true' },
      { e: '👍', n: 9, me: true },
      { e: '🙏', n: 0 },
      { e: '🔥', n: 'many' },
      { e: 5, n: 1 },
      null,
      { e: '❤️', n: '3', me: true },
    ]
    expect(read(items)).toEqual([
      { e: '👍', n: 2, me: false },
      { e: '❤️', n: 3, me: true },
    ])
  })

  it('takes 20 kinds', () => {
    expect(read(Array.from({ length: 25 }, (_, i) => ({ e: `e${i}`, n: 1 })))).toHaveLength(20)
  })

  it('leaves a message without a list alone', () => {
    const message = served(undefined)
    expect(withReactionCounts(message)).toBe(message)
  })
})

const counts: ReactionCount[] = [
  { e: '👍', n: 2, me: true },
  { e: '❤️', n: 1, me: false },
]

describe('a reaction event', () => {
  const event = (e: string, n: number, userId = 9, on = true) => ({ e, n, userId, on })

  it.each([
    ['of another keeps what is mine', event('👍', 5), [{ e: '👍', n: 5, me: true }, counts[1]]],
    ['of mine on another device', event('👍', 1, 1, false), [{ e: '👍', n: 1, me: false }, counts[1]]],
    ['that takes the last one', event('❤️', 0), [counts[0]]],
    ['of a new kind', event('🔥', 1), [...counts, { e: '🔥', n: 1, me: false }]],
    ['of a new kind by me', event('🔥', 1, 1), [...counts, { e: '🔥', n: 1, me: true }]],
  ])('%s', (_, happened, after) => expect(applyReactionEvent(counts, happened, 1)).toEqual(after))

  it.each([event('👍', 2), event('🔥', 0), event('', 3)])(
    'that says nothing new changes nothing',
    (happened) => {
      expect(applyReactionEvent(counts, happened, 1)).toBe(counts)
    },
  )
})

describe('my own toggle', () => {
  it('is undone by its opposite', () => {
    const given = toggleMine(counts, '❤️', true)
    expect(given[1]).toEqual({ e: '❤️', n: 2, me: true })
    expect(toggleMine(given, '❤️', false)).toEqual(counts)
    expect(toggleMine(toggleMine(counts, '🔥', true), '🔥', false)).toEqual(counts)
  })

  it('changes nothing when it stands so already', () => {
    expect(toggleMine(counts, '👍', true)).toBe(counts)
    expect(toggleMine(counts, '🔥', false)).toBe(counts)
  })
})

describe('emoji of a server', () => {
  it('stand alone in a token', () => {
    expect(serverEmojiOf('<a:party_cat:12>')).toEqual({ animated: true, name: 'party_cat', id: '12' })
    expect(serverEmojiOf('<:ok:7>')).toEqual({ animated: false, name: 'ok', id: '7' })
    for (const text of ['<:a:7>', `<:ok:${'1'.repeat(19)}>`, 'x<:ok:7>', '<:ok:7> ', null]) {
      expect(serverEmojiOf(text)).toBeNull()
    }
  })

  it('keep every digit of a long id', () => {
    expect(serverEmojiPath('007')).toBe('/uploads/emojis/7.webp')
    expect(serverEmojiPath('000')).toBe('/uploads/emojis/0.webp')
    expect(serverEmojiPath('123456789012345679')).toBe('/uploads/emojis/123456789012345679.webp')
  })
})
