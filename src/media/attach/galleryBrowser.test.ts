import { expect, it, vi } from 'vitest'
import { GALLERY_PAGE } from '@/media/files/galleryRules'
import type { GalleryAccess, GalleryItem, TavikGalleryModule } from '@/platform/types'
import { createGalleryBrowser } from './galleryBrowser'

const item = (id: string): GalleryItem => ({
  id,
  uri: `content://${id}`,
  kind: 'image',
  name: `${id}.jpg`,
  mime: 'image/jpeg',
  date: 1,
  duration: 0,
})
const many = (count: number, name: string) => Array.from({ length: count }, (_, at) => item(`${name}${at}`))

/** A phone whose answers each test gives itself. */
function phone(state: GalleryAccess['state'] = 'all') {
  const access: GalleryAccess = { state, images: true, videos: true, canAsk: true }
  const pages: { offset: number; album: string | null; answer: (items: GalleryItem[] | null) => void }[] = []
  const module = {
    access: async () => ({ ...access }),
    requestAccess: async () => ({ ...access }),
    recent: (_count: number, offset: number, album: string | null) =>
      new Promise<GalleryItem[]>((resolve, reject) => {
        pages.push({ offset, album, answer: (items) => (items ? resolve(items) : reject(new Error('no'))) })
      }),
  }
  const gallery = createGalleryBrowser(module as unknown as TavikGalleryModule)
  const page = (number: number) => vi.waitUntil(() => pages[number - 1])
  const shown = () => gallery.getState().items.map(({ id }) => id)
  return { access, module, gallery, pages, page, shown }
}

const settle = () => new Promise((resolve) => setTimeout(resolve))

it('loads page after page until a short one, and shows no item twice', async () => {
  const { gallery, pages, page, shown } = phone()
  void gallery.checkAccess()
  ;(await page(1)).answer(many(GALLERY_PAGE, 'a'))
  await settle()
  gallery.loadMore()
  gallery.loadMore()
  const next = await page(2)
  expect(next.offset).toBe(GALLERY_PAGE)
  next.answer([item('a119'), item('b')])
  await settle()
  expect(shown().slice(-2)).toEqual(['a119', 'b'])
  gallery.loadMore()
  await settle()
  expect(pages).toHaveLength(2)
})

it('shows the folder opened last, whichever answers last', async () => {
  const { gallery, page, shown } = phone()
  void gallery.checkAccess()
  const all = await page(1)
  gallery.openAlbum('trip')
  const trip = await page(2)
  expect(trip.album).toBe('trip')
  trip.answer([item('beach')])
  await settle()
  all.answer([item('bill')])
  await settle()
  expect(shown()).toEqual(['beach'])
})

it('keeps what was chosen in another folder, up to ten', async () => {
  const { gallery } = phone()
  const ten = many(10, 'a')
  expect(ten.map(gallery.toggle)).not.toContain(false)
  gallery.openAlbum('trip')
  expect(gallery.toggle(item('eleventh'))).toBe(false)
  expect(gallery.chosen().map(({ name }) => name)).toEqual(ten.map(({ name }) => name))
})

it('reads the gallery again when the user comes back to a new picture or to other rights', async () => {
  const { access, gallery, pages, page, shown } = phone('none')
  await gallery.checkAccess()
  expect(pages).toHaveLength(0)
  access.state = 'partial'
  void gallery.comeBack()
  ;(await page(1)).answer([item('a')])
  await settle()
  void gallery.comeBack()
  ;(await page(2)).answer([item('a')])
  await settle()
  expect(pages).toHaveLength(2)
  void gallery.comeBack()
  ;(await page(3)).answer([item('new')])
  ;(await page(4)).answer([item('new'), item('a')])
  await settle()
  expect(shown()).toEqual(['new', 'a'])
})

it('chooses at once what the user picks for the app', async () => {
  const { access, gallery, page } = phone('partial')
  access.added = ['b', 'a']
  void gallery.checkAccess(true)
  ;(await page(1)).answer([item('a'), item('b')])
  await settle()
  expect(gallery.getState().selected).toEqual(['b', 'a'])
})

it('tells of a gallery that cannot be read, and of one that is not there', async () => {
  const { gallery, page } = phone()
  void gallery.checkAccess()
  ;(await page(1)).answer(null)
  await settle()
  expect(gallery.getState()).toMatchObject({ failed: true, loading: false, items: [] })
  const none = createGalleryBrowser(null)
  await none.checkAccess()
  expect(none.getState().access?.state).toBe('unavailable')
})
