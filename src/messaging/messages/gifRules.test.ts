import { expect, it } from 'vitest'
import type { GifItem } from '@/core/protocol'
import { gifForwardOf } from './gifRules'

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

it('carries a GIF over by its record or its path', () => {
  const meta = { gif: { ...gif('abcd1'), kind: 'sticker' as const } }
  expect(gifForwardOf({ meta, fileUrl: null })).toEqual({
    gif: { id: 'abcd1', kind: 'sticker' },
    gifMeta: meta.gif,
  })
  expect(gifForwardOf({ meta: null, fileUrl: '/uploads/gifs/abcd2-fw.gif' }).gif).toEqual({
    id: 'abcd2',
    kind: 'gif',
  })
  expect(gifForwardOf({ meta: null, fileUrl: '/uploads/cat.png' })).toEqual({})
})
