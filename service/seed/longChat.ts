/*
 * Spins a long chat out of short templates: each exchange is drawn at random, its holes are filled
 * with words, and its lines go to the two friends in turn. All chance comes from one seeded
 * generator, so adding or moving a single draw changes everything after it. The lines are returned
 * unstored, with gaps in minutes.
 */
import type { Service } from '../base/service'
import type { Account } from '../base/world'
import { EXCHANGES, WORDS } from './longTalk'
import { photo, voiceNote } from './media'
import type { Line } from './script'

const PHOTOS = 10
const DAY_MINUTES = 1440

/** Many months of two friends, made from short exchanges; the same at every start. */
export function longTalk(service: Service, friends: [Account, Account], count: number, days: number): Line[] {
  const random = steadyRandom(7)
  const pick = <T>(items: readonly T[]): T | undefined => items[Math.floor(random() * items.length)]
  // Every exchange comes round before one repeats.
  let waiting: (readonly string[])[] = []
  const nextExchange = () => {
    if (waiting.length === 0) waiting = [...EXCHANGES]
    return waiting.splice(Math.floor(random() * waiting.length), 1)[0] ?? []
  }
  // Taking 3.6 lines an exchange, 360 lines over 100 days make 100 exchanges, 1440 minutes apart
  // on average.
  const pauses = (days * DAY_MINUTES) / (count / 3.6)
  const lines: Line[] = []

  const attachment = (kind: string, detail: string): Partial<Line>[] => {
    if (kind === 'voice') return [voiceNote(service, Number(detail))]
    if (kind === 'photo') return [photo(service, Math.floor(random() * PHOTOS), detail)]
    // `lines` only grows, so its length gives each album its own id.
    const albumId = `album-${lines.length}`
    const first = Math.floor(random() * PHOTOS)
    // Three neighbouring pictures, wrapping round: a first of 9 gives 9, 0 and 1. Only the first
    // carries the words.
    return [0, 1, 2].map((step) => ({
      ...photo(service, (first + step) % PHOTOS, step === 0 ? detail : ''),
      albumId,
      gap: 0,
    }))
  }

  // The count is checked between exchanges, so the last one may run past it.
  while (lines.length < count) {
    // Words are drawn once for an exchange, so a hole of the same name reads alike in all its
    // lines.
    const fill = new Map(Object.entries(WORDS).map(([name, words]) => [name, pick(words) ?? '']))
    let speaker = random() < 0.5 ? 0 : 1
    let gap = Math.round(pauses * (0.4 + random() * 1.2))
    for (const [index, template] of nextExchange().entries()) {
      const continues = template.startsWith('+')
      if (index > 0 && !continues) speaker = 1 - speaker
      const text = template
        .replace(/^\+/, '')
        .replace(/\{(\w+)\}/g, (_hole, name: string) => fill.get(name) ?? '')
      const [, kind, detail] = /^(photo|voice|album)\|(.*)$/s.exec(text) ?? []
      const by = friends[speaker === 0 ? 0 : 1]
      const other = friends[speaker === 0 ? 1 : 0]
      for (const content of kind ? attachment(kind, detail ?? '') : [{ text }]) {
        // `content` comes last so that an album's gap of 0 wins.
        const line: Line = { by, gap, ...content }
        // One draw decides all. An attachment can't be edited or gone, so from 0.06 up to 0.15 it
        // becomes an answer, unless it opens the exchange.
        const luck = random()
        if (luck < 0.06) line.likes = [[pick(['❤️', '👍', '😂', '🔥']) ?? '❤️', other]]
        else if (luck < 0.09 && !kind) line.isEdited = true
        else if (luck < 0.1 && !kind) line.gone = true
        else if (luck < 0.15 && index > 0) line.answers = lines.at(-1)
        lines.push(line)
        gap = 1 + Math.floor(random() * 3)
      }
    }
  }
  return lines
}

/** Random numbers that come out alike every time. */
function steadyRandom(seed: number): () => number {
  let state = seed
  return () => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648
    return state / 2_147_483_648
  }
}
