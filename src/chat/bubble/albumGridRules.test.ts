import { describe, expect, it } from 'vitest'
import { albumTiles, albumWidth } from './albumGridRules'

describe('the grid', () => {
  const rects = (count: number) => albumTiles(count, 270).tiles.map(({ x, y, w, h }) => [x, y, w, h])

  it.each([
    [0, [], 0],
    [1, [[0, 0, 270, 194]], 194],
    [3, [[0, 0, 270, 143], [0, 145, 134, 110], [136, 145, 134, 110]], 255], // prettier-ignore
    [5, [[0, 0, 134, 110], [136, 0, 134, 110], [0, 112, 88, 84], [90, 112, 88, 84], [180, 112, 90, 84]], 196], // prettier-ignore
  ])('of %i', (count, tiles, height) => {
    expect(rects(count)).toEqual(tiles)
    expect(albumTiles(count, 270).height).toBe(height)
  })

  it('gives a last one the whole width', () => {
    expect(rects(6).at(-1)).toEqual([0, 198, 270, 84])
    expect(albumTiles(6, 270).height).toBe(282)
  })

  it.each([
    [360, false, 270],
    [360, true, 242],
    [320, false, 248],
    [200, false, 160],
  ])('on a screen of %i', (width, withAvatar, px) => expect(albumWidth(width, withAvatar)).toBe(px))
})
