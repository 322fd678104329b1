/*
 * Turns a fixed list of songs into music tracks and searches them by folded title and author.
 */
import type { MusicTrack } from '@/core/protocol'
import type { Service } from '../base/service'
import { folded } from '../chats/messageViews'
import { portrait } from '../seed/media'

type Song = [title: string, author: string, seconds: number, source: string, via?: string]

const SONGS: Song[] = [
  ['Paper Boats', 'The Night Ferries', 214, 'youtube'],
  ['باران روی شیشه', 'گروه ایوان', 251, 'soundcloud'],
  ['Lofi for Late Trains', 'Quiet Carriage', 187, 'youtube'],
  ['کوچه\u200cی بهار', 'نسیم رها', 233, 'spotify', 'youtube'],
  ['Tea Before Dawn', 'Mira Holt', 168, 'soundcloud', 'proxy'],
  ['شب\u200cهای روشن', 'گروه ایوان', 305, 'youtube'],
  ['Long Way Home', 'Mira Holt', 3725, 'file'],
]

function trackOf(service: Service, [title, author, seconds, source, via]: Song, place: number): MusicTrack {
  const url = `https://music.example/${place + 1}`
  return { title, author, url, art: portrait(service, place), durationMs: seconds * 1000, source, via }
}

/** All songs whose title or singer has these words. */
export function findSongs(service: Service, query: string): MusicTrack[] {
  const wanted = folded(query)
  // Tracks are built before the filter, so a song's number, and with it its url and art, stays the
  // same for every query: 'Tea Before Dawn' has place 4 and gets number 5. The query must appear
  // as one run within title, space, author.
  return SONGS.map((song, place) => trackOf(service, song, place)).filter(({ title, author }) =>
    folded(`${title} ${author}`).includes(wanted),
  )
}
