import { expect, it } from 'vitest'
import type { GifItem } from '@/core/protocol'
import { gifLayout } from './gifLayoutRules'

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

it('lays out columns of one width', () => {
  expect(gifLayout([], 300)).toEqual({ cells: [], height: 0 })
  const { cells, height } = gifLayout([gif('tall', 10, 100), gif('flat', 100, 1), gif('next')], 206)
  expect(cells.map(({ x, y, w, h }) => [x, y, w, Math.round(h)])).toEqual([
    [0, 0, 100, 220],
    [106, 0, 100, 40],
    [106, 46, 100, 100],
  ])
  expect(height).toBeCloseTo(226)
  expect(new Set(gifLayout([gif('a'), gif('b'), gif('c')], 360).cells.map(({ y }) => y))).toEqual(
    new Set([0]),
  )
})
