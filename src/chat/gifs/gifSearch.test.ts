import { beforeEach, expect, it, vi } from 'vitest'
import type { GifItem } from '@/core/protocol'
import { ApiError } from '@/core/service/apiError'
import { createGifSearch } from './gifSearch'
import { rememberGif, useRecentGifs } from './recentGifs'

interface Asked {
  path: string
  answer: (reply: unknown) => void
  fail: (status: number) => void
}

const fakes = vi.hoisted(() => ({ asked: [] as Asked[], now: 0 }))
vi.mock('@/platform/device/monotonic', () => ({ monotonicNow: () => fakes.now }))
vi.mock('@/core/service/api', () => ({
  api: {
    listGifs: (path: string) =>
      new Promise((answer, reject) =>
        fakes.asked.push({ path, answer, fail: (status) => reject(new ApiError('no', status)) }),
      ),
  },
}))

const items = (...ids: string[]) => ids.map((id) => ({ id: `gif${id}`, kind: 'gif', w: 1, h: 1 }))
const turn = () => new Promise((resolve) => setTimeout(resolve))
const last = () => fakes.asked.at(-1)!

beforeEach(() => {
  fakes.asked = []
  useRecentGifs.setState({ list: [] })
})

it('shows the answer to the last question only', async () => {
  const { store, choose } = createGifSearch('gifs')
  const trending = last()
  choose('hi')
  expect(last().path).toContain('q=hello')
  last().answer({ items: items('2') })
  trending.answer({ items: items('1') })
  await turn()
  expect(store.getState()).toMatchObject({ chip: 'hi', status: 'ok', found: [{ id: 'gif2' }] })
  choose('hi')
  expect(fakes.asked).toHaveLength(2)
})

it('goes on near the end, each item once, and waits after a failure', async () => {
  const { store, look } = createGifSearch('gifs')
  last().answer({ items: items('1', '2'), next: 2 })
  await turn()
  look(0, 300, 2000)
  expect(fakes.asked).toHaveLength(1)
  look(1500, 300, 2000)
  look(1600, 300, 2000)
  expect(fakes.asked).toHaveLength(2)
  last().fail(0)
  await turn()
  fakes.now += 2999
  look(1500, 300, 2000)
  expect(fakes.asked).toHaveLength(2)
  fakes.now += 1
  look(1500, 300, 2000)
  expect(last().path).toContain('offset=2')
  last().answer({ items: items('2', '3') })
  await turn()
  expect(store.getState().found.map(({ id }) => id)).toEqual(['gif1', 'gif2', 'gif3'])
  expect(store.getState().status).toBe('ok')
})

it.each([
  [404, 'off', 1],
  [429, 'busy', 2],
  [0, 'error', 2],
])('after a refusal with %i it is %s', async (status, word, questions) => {
  const { store, choose } = createGifSearch('stickers')
  last().fail(status)
  await turn()
  expect(store.getState().status).toBe(word)
  choose('trending')
  expect(fakes.asked).toHaveLength(questions)
})

it('begins with what was sent lately, by its kind', () => {
  const sent: GifItem = {
    id: 'star1',
    kind: 'sticker',
    title: '',
    by: '',
    w: 1,
    h: 1,
    video: false,
    still: null,
  }
  rememberGif(sent)
  expect(createGifSearch('stickers').store.getState()).toMatchObject({ chip: 'recent', recent: [sent] })
  expect(createGifSearch('gifs').store.getState().chip).toBe('trending')
})
