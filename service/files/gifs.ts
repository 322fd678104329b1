/*
 * Builds a fixed catalogue of GIFs and stickers from a short list of moods when the module loads,
 * and answers searches over it page by page. Setting up the routes first registers a drawing
 * function for each picture, and the picture is drawn only when its file is requested. Search,
 * lookup by id and drawing share the one catalogue.
 */
import type { GifItem, GifPage } from '@/core/protocol'
import { refuse } from '../base/refusal'
import type { Routes } from '../base/routes'
import type { Service } from '../base/service'
import { type Mood, moodGif } from '../seed/gifArt'
import { promiseFile } from './uploads'

const PAGE = 20
const EACH = 4

/**
 * The words are title, search text, part of the id and the key that finds the mood again for
 * drawing, so no two moods may share them.
 */
const MOODS: Mood[] = [
  { words: 'funny', face: [255, 200, 66], mouth: 1.6, hop: 0.3, eyes: 0.2 },
  { words: 'love', face: [255, 122, 160], mouth: 1.2, hop: 0.15, eyes: 1 },
  { words: 'thumbs up', face: [96, 200, 140], mouth: 1, hop: 0.2, eyes: 0.9 },
  { words: 'sad', face: [112, 156, 232], mouth: -1, hop: 0.02, eyes: 0.6 },
  { words: 'congratulations', face: [190, 132, 255], mouth: 1.4, hop: 0.45, eyes: 1 },
  { words: 'hello', face: [82, 206, 214], mouth: 1, hop: 0.25, eyes: 1 },
  { words: 'angry', face: [240, 96, 84], mouth: -1.3, hop: 0.08, eyes: 0.35 },
  { words: 'happy birthday', face: [255, 160, 92], mouth: 1.3, hop: 0.4, eyes: 0.9 },
  { words: 'sleepy', face: [146, 150, 190], mouth: 0.3, hop: 0.03, eyes: 0 },
]

/** Wide and tall ones, as a search brings them. */
const SIZES = [
  [120, 90],
  [96, 96],
  [90, 120],
  [128, 72],
] as const

const nameOf = (words: string) => words.replaceAll(' ', '')

const itemOf = (kind: GifItem['kind'], { words }: Mood, number: number): GifItem => {
  // GIFs take the sizes in turn: number 1 gives 96 by 96, number 3 gives 128 by 72.
  const [w, h] = kind === 'sticker' ? [96, 96] : SIZES[number % SIZES.length]!
  return {
    id: `${kind}${nameOf(words)}${number}`,
    kind,
    title: words,
    by: 'Tavik',
    w,
    h,
    video: false,
    still: null,
  }
}

/** By rounds, so that neighbours differ. */
const itemsOf = (kind: GifItem['kind']) =>
  Array.from({ length: EACH }, (_, number) => MOODS.map((mood) => itemOf(kind, mood, number))).flat()

const ITEMS = { gifs: itemsOf('gif'), stickers: itemsOf('sticker') }

export const gifById = (id: string): GifItem | undefined =>
  [...ITEMS.gifs, ...ITEMS.stickers].find((item) => item.id === id)

/** Their pictures are drawn when somebody first looks at them. */
function promiseGifs(service: Service): void {
  for (const { id, kind, title, w, h } of [...ITEMS.gifs, ...ITEMS.stickers]) {
    const mood = MOODS.find(({ words }) => words === title)!
    promiseFile(service, `gifs/${id}-fw.gif`, () =>
      moodGif(mood, { width: w, height: h, sticker: kind === 'sticker' }),
    )
  }
}

export function gifRoutes(service: Service): Routes {
  promiseGifs(service)
  return {
    'GET /gifs': ({ query }): GifPage => {
      if (!service.options.gifs) refuse(404, 'chat.gifOff')
      const words = (query.optionalText('q') ?? '').toLowerCase()
      // Matches either way round: 'birth' finds 'happy birthday', and so does 'happy birthday
      // mum'. Without words everything matches.
      const found = ITEMS[query.optionalText('kind') === 'stickers' ? 'stickers' : 'gifs'].filter(
        ({ title }) => !words || title.includes(words) || words.includes(title),
      )
      // Text that is no number counts as 0. Of 36 GIFs, offset 0 gives 20 and a next of 20; offset
      // 20 gives the last 16 and no next.
      const offset = Number(query.optionalText('offset')) || 0
      const next = offset + PAGE
      return { items: found.slice(offset, next), ...(next < found.length && { next }) }
    },
  }
}
