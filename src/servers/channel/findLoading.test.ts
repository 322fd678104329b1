import { expect, test, vi } from 'vitest'
import { findLoading } from './findLoading'

/** A list to which every load adds a page; the message stands on the one with this number. */
function pages({ messageOn = Infinity, last = Infinity, failOn = Infinity }) {
  let loaded = 0
  const loadMore = vi.fn(async () => {
    if (loaded + 1 === failOn) throw new Error('offline')
    loaded += 1
  })
  return { has: () => loaded >= messageOn, hasMore: () => loaded < last, loadMore }
}

test.each([
  ['there already', { messageOn: 0 }, 'found', 0],
  ['three pages back', { messageOn: 3 }, 'found', 3],
  ['older than all there is', { last: 2 }, 'notFound', 2],
  ['further back than anybody waits for', {}, 'notFound', 25],
  ['behind a page that cannot be loaded', { messageOn: 3, failOn: 2 }, 'notFound', 2],
])('a message %s', async (_where, list, outcome, loads) => {
  const input = pages(list)
  expect(await findLoading(input)).toBe(outcome)
  expect(input.loadMore).toHaveBeenCalledTimes(loads)
})

test('who has left hears nothing more, and loads nothing more', async () => {
  const input = pages({ messageOn: 3 })
  const still = vi.fn().mockReturnValueOnce(true).mockReturnValue(false)
  expect(await findLoading({ ...input, still })).toBe('left')
  expect(input.loadMore).toHaveBeenCalledTimes(1)
})
