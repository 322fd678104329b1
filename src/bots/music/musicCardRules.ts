import type { MusicButton, MusicCard, MusicState, MusicTrack } from '@/core/protocol'
import { recordOrNull, textOf } from '@/core/unknownValues'
import { clockText } from '@/i18n/format'
import { fillCard, musicNoticeText } from '@/i18n/musicTexts'
import { isTextKey, t, tDynamic, tRaw } from '@/i18n/text'
import { amount, readOnce, records, shownText, words } from '../botFields'
import type { BotMessage } from '../usePress'

type Raw = Record<string, unknown>

/** Counts as the moment it is drawn. */
const JUST_NOW = Infinity

const readTrack = (value: unknown): MusicTrack | undefined => {
  const raw = recordOrNull(value)
  return (
    (raw && {
      title: shownText(raw.title),
      author: words(raw.author),
      url: words(raw.url),
      art: words(raw.art),
      durationMs: amount(raw.durationMs),
      source: words(raw.source),
      via: words(raw.via),
      requester: { name: shownText(recordOrNull(raw.requester)?.name) },
      n: amount(raw.n),
    }) ??
    undefined
  )
}

const readState = (value: unknown): MusicState | undefined => {
  const raw = recordOrNull(value)
  return (
    (raw && {
      paused: Boolean(raw.paused),
      positionMs: amount(raw.positionMs) ?? 0,
      at: amount(raw.at) ?? JUST_NOW,
      loop: (words(raw.loop) ?? 'off') as MusicState['loop'],
      autoplay: Boolean(raw.autoplay),
      volume: amount(raw.volume) ?? 100,
      queueCount: amount(raw.queueCount) ?? 0,
    }) ??
    undefined
  )
}

const readButton = (raw: Raw): MusicButton => ({
  id: textOf(raw.id),
  icon: textOf(raw.icon),
  style: words(raw.style) as MusicButton['style'],
  disabled: Boolean(raw.disabled),
})

const readParams = (value: unknown): MusicCard['params'] =>
  Object.fromEntries(
    Object.entries(recordOrNull(value) ?? {}).flatMap(([name, param]) => {
      const read = words(param) ?? amount(param)
      return read === undefined ? [] : [[name, read]]
    }),
  )

const readCard = readOnce((raw: Raw): MusicCard => {
  const by = recordOrNull(raw.by)
  return {
    kind: words(raw.kind) as MusicCard['kind'],
    by: { name: shownText(by?.name), cmd: shownText(by?.cmd) },
    components: records(raw.components)
      .map((row) => ({
        buttons: records(row.buttons)
          .map(readButton)
          .filter(({ id }) => id),
      }))
      .filter(({ buttons }) => buttons.length > 0),
    track: readTrack(raw.track),
    state: readState(raw.state),
    position: amount(raw.position),
    etaMs: amount(raw.etaMs),
    title: words(raw.title),
    count: amount(raw.count),
    truncated: Boolean(raw.truncated),
    first: readTrack(raw.first),
    total: amount(raw.total),
    totalMs: amount(raw.totalMs),
    now: readTrack(raw.now),
    items: records(raw.items).flatMap((item) => readTrack(item) ?? []),
    page: amount(raw.page),
    pages: amount(raw.pages),
    query: words(raw.query),
    artist: words(raw.artist),
    text: words(raw.text),
    commands: records(raw.commands).map(({ name, arg, dj }) => ({
      name: shownText(name),
      arg: words(arg) ?? null,
      dj: Boolean(dj),
    })),
    key: words(raw.key),
    params: readParams(raw.params),
    tone: words(raw.tone) as MusicCard['tone'],
  }
})

/** The card of a music bot in a message, with nothing in it that is not of its kind. */
export function botCardOf({ meta }: Pick<BotMessage, 'meta'>): MusicCard | null {
  const raw = recordOrNull(recordOrNull(meta)?.bot)
  return raw && readCard(raw)
}

/** What a card is about, in one line. */
export function cardTitle({ kind, track, title, query = '', key, params }: MusicCard): string {
  if (kind === 'queue') return t('music.queueTitle')
  if (kind === 'search') return fillCard(tRaw('music.resultsFor'), { q: query })
  if (kind === 'help') return t('music.helpTitle')
  if (kind === 'lyrics') return title ?? t('music.lyricsTitle')
  return track?.title || title || (key && musicNoticeText(key, params)) || ''
}

/** A song's time; in Latin digits. */
export const clock = (ms = 0): string => clockText(Math.max(0, Math.floor(ms / 1000)))

/** Where the song is now, in ms. */
export function positionNow(
  { durationMs = 0 }: MusicTrack,
  state: MusicState | undefined,
  now: number,
): number {
  if (!state) return 0
  const elapsed = state.paused ? 0 : Math.max(0, now - state.at)
  return Math.min(durationMs, state.positionMs + elapsed)
}

export const progressRunning = (track: MusicTrack, state: MusicState | undefined, now: number): boolean =>
  state !== undefined && !state.paused && positionNow(track, state, now) < (track.durationMs ?? 0)

/** The digit of a button that picks a search result. */
export const pickNumberOf = (icon: string): number => Number(/^n(\d)$/.exec(icon)?.[1] ?? 0)

type Term = 'cmd' | 'arg' | 'via' | 'btn'

/** The app's own text for a word of the bots; null for a word that it does not know. */
export function musicTerm(kind: Term, word: string | null): string | null {
  const key = `music.${kind}.${word}`
  return isTextKey(key) ? tDynamic(key) : null
}

/** Where a song comes from, and over which other source. */
export function sourceText({ source, via }: MusicTrack): string | null {
  if (!source) return null
  const isDetour = via && via !== source && via !== 'direct' && via !== 'proxy'
  return [source, ...(isDetour ? [via] : [])].map((word) => musicTerm('via', word) ?? word).join(' | ')
}
