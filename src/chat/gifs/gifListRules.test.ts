import { describe, expect, it } from 'vitest'
import type { GifItem } from '@/core/protocol'
import { gifQuery, parseGifPage, parseRecentGifs, withRecentGif } from './gifListRules'

const gif = (id: string, w = 100, h = 100): GifItem => ({
  id,
  kind: 'gif',
  title: '',
  by: '',
  w,
  h,
  video: false,
  still: null,
})

describe('the search', () => {
  it.each([
    [{ kind: 'stickers', q: '   ', offset: 0, lang: 'de' }, '/gifs?kind=stickers&lang=en'],
    [
      { kind: 'gifs', q: ' thumbs \n up ', offset: 24.7, lang: 'fa' },
      '/gifs?kind=gifs&q=thumbs%20up&offset=24&lang=fa',
    ],
  ])('%j', (query, path) => expect(gifQuery(query)).toBe(path))

  it('cuts no emoji in two', () => {
    const path = gifQuery({ kind: 'gifs', q: `${'a'.repeat(49)}😀`, offset: 0, lang: 'en' })
    expect(path).toContain(`&q=${'a'.repeat(49)}&`)
  })
})

it('reads a page, whatever it holds', () => {
  const item = { id: 'abcd1', w: -5, h: '20', video: 'true', title: 5, by: 'x'.repeat(70) }
  expect(parseGifPage({ items: [item, { id: 'abc' }, { id: 'ab-cd' }, null, 3], next: 0 })).toEqual({
    items: [{ ...gif('abcd1', 0, 20), by: 'x'.repeat(60) }],
    next: null,
  })
  expect(parseGifPage('<html>')).toEqual({ items: [], next: null })
  expect(parseGifPage({ next: 24 })).toEqual({ items: [], next: 24 })
})

it('remembers each GIF once', () => {
  const list = Array.from({ length: 36 }, (_, i) => gif(`gif${i}`))
  expect(
    withRecentGif(list, gif('gif5'))
      .map(({ id }) => id)
      .slice(0, 2),
  ).toEqual(['gif5', 'gif0'])
  expect(withRecentGif(list, gif('new1'))).toHaveLength(36)
  expect(parseRecentGifs(JSON.stringify(list))).toEqual(list)
  expect([null, '{', '{}'].map(parseRecentGifs)).toEqual([[], [], []])
})
