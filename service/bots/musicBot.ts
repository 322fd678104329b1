/*
 * Keeps one music player for each community and shows it as cards in the room. Typed commands
 * enter through runMusic and pressed buttons through pressMusic; both fetch the player with
 * playerOf and mostly end in the same plays. A play changes the player, then posts a new card or
 * redraws the current one through refresh. The player's cardId names that current card: show sets
 * it, and the code that redraws, retires or accepts presses on a card goes by it.
 */
import type { MusicBot, MusicButton, MusicCard, MusicTrack } from '@/core/protocol'
import { nameOf } from '../accounts/accounts'
import type { MusicPlayer, StoredMessage } from '../base/world'
import { answer, change, type Turn, whisper } from './botMessages'
import { findSongs } from './songs'

const PAGE = 5

type Command = MusicBot['commands'][number]
type Play = (turn: Turn, args: string, player: MusicPlayer) => void

const command = (name: string, arg: Command['arg'] = null, more: Partial<Command> = {}): Command => ({
  name,
  aliases: [],
  required: false,
  dj: false,
  arg,
  ...more,
})

export const MUSIC_COMMANDS: Command[] = [
  command('play', 'query', { required: true, aliases: ['p'] }),
  command('search', 'query', { required: true }),
  command('queue', 'page', { aliases: ['q'] }),
  command('nowplaying', null, { aliases: ['np'] }),
  command('pause'),
  command('resume'),
  command('skip'),
  command('stop', null, { dj: true }),
  command('volume', 'level'),
  command('lyrics'),
  command('help'),
]

/**
 * A function, not a constant, because queues are changed in place and every community needs its
 * own. A cardId of 0 means no card yet.
 */
const silence = (): MusicPlayer => ({
  playing: null,
  queue: [],
  cardId: 0,
  state: { paused: false, positionMs: 0, at: 0, loop: 'off', autoplay: false, volume: 100, queueCount: 0 },
})

function playerOf({ service, community }: Turn): MusicPlayer {
  const { players } = service.world
  const player = players.get(community.id) ?? silence()
  // Stores a player on first use; afterwards it puts the same object back.
  players.set(community.id, player)
  return player
}

const say = (turn: Turn, card: MusicCard) => answer(turn, '🎵', { bot: card })

const tell = (turn: Turn, key: string, more: Pick<MusicCard, 'params' | 'tone'> = {}) =>
  whisper(turn, { senderName: turn.bot.user.displayName, meta: { bot: { key, tone: 'warn', ...more } } })

/**
 * A bare icon gets its id from its name: "skip" becomes "music:skip". An object may bring its own
 * id, which wins because it is spread last.
 */
const buttons = (...icons: (string | Partial<MusicButton>)[]) => ({
  buttons: icons.map((one): MusicButton => {
    const { icon = '', ...more } = typeof one === 'string' ? { icon: one } : one
    return { id: `music:${icon}`, icon, ...more }
  }),
})

/**
 * Buttons show what a press will do, so a paused song shows "play". Ids follow the icons, so each
 * icon used here needs an entry in byButton. The queue count is taken from the queue itself, as
 * the one in the state is not kept up to date.
 */
function playingCard({ playing, state, queue }: MusicPlayer): MusicCard {
  return {
    kind: 'nowplaying',
    track: playing ?? undefined,
    state: { ...state, queueCount: queue.length },
    components: [
      buttons(
        { icon: state.paused ? 'play' : 'pause', style: 'primary' },
        'skip',
        { icon: 'stop', style: 'danger' },
        {
          icon: state.loop === 'track' ? 'loop1' : 'loop',
          style: state.loop === 'off' ? undefined : 'success',
        },
      ),
      buttons('voldown', 'volup', 'queue', 'lyrics'),
    ],
  }
}

/**
 * Searches the room of this turn only; undefined when the card is in another room or was never
 * posted.
 */
const cardMessage = ({ room }: Turn, player: MusicPlayer): StoredMessage | undefined =>
  room.messages.find(({ id }) => id === player.cardId)

/** The card of the song that plays, as things stand. */
function refresh(turn: Turn, player: MusicPlayer, patch: Partial<MusicPlayer['state']>): void {
  const { clock } = turn.service
  const { paused, positionMs, at } = player.state
  const now = clock.now()
  // Adds the time since the last update unless paused: position 10000 set at 5000 becomes 13000 at
  // 8000. The old paused value must decide this, so the patch comes last; pausing then keeps the
  // time played so far.
  player.state = { ...player.state, positionMs: positionMs + (paused ? 0 : now - at), at: now, ...patch }
  const message = cardMessage(turn, player)
  if (message) change(turn, message, { bot: playingCard(player) })
}

function start(turn: Turn, player: MusicPlayer, track: MusicTrack): void {
  player.playing = track
  // Volume and loop carry over from the song before.
  player.state = { ...player.state, paused: false, positionMs: 0, at: turn.service.clock.now() }
  show(turn, player)
}

function show(turn: Turn, player: MusicPlayer): void {
  say(turn, playingCard(player))
  // Relies on the card just posted being the last message of the room, so nothing may be stored in
  // between.
  player.cardId = turn.room.messages.at(-1)?.id ?? 0
}

/** The card of a song that is over stays behind, quieter. */
function next(turn: Turn, player: MusicPlayer): void {
  const message = cardMessage(turn, player)
  // Must come before playing is cleared and before start points cardId at a new card.
  if (message && player.playing) change(turn, message, { bot: { kind: 'played', track: player.playing } })
  const track = player.queue.shift()
  // With an empty queue this stays null, and the next song added starts at once.
  player.playing = null
  if (track) start(turn, player, track)
  else say(turn, { key: 'queue_end' })
}

function add(turn: Turn, player: MusicPlayer, found: MusicTrack, cmd: string): void {
  // A copy, so the requester is not written into the song that was found.
  const track = { ...found, requester: { name: nameOf(turn.me) } }
  if (!player.playing) return start(turn, player, track)
  player.queue.push(track)
  const position = player.queue.length
  const by = { name: nameOf(turn.me), cmd }
  // Everything before the new song counts in full, including the part of the current one already
  // heard. With 200000 ms playing and 180000 ms queued, the new song gets position 2 and an etaMs
  // of 380000. Songs without a length count as 0.
  const ahead = [player.playing, ...player.queue.slice(0, -1)]
  const etaMs = ahead.reduce((sum, { durationMs = 0 }) => sum + durationMs, 0)
  say(turn, { kind: 'queued', by, track, position, etaMs })
  // The empty patch changes no setting; it redraws the playing card with the new queue count.
  refresh(turn, player, {})
}

function queueCard({ playing, queue }: MusicPlayer, page: number): MusicCard {
  // An empty queue still has one page. Eleven songs make three, and page 3 holds only number 11,
  // since numbers are given before the cut.
  const pages = Math.max(1, Math.ceil(queue.length / PAGE))
  const items = queue
    .map((track, place) => ({ ...track, n: place + 1 }))
    .slice((page - 1) * PAGE, page * PAGE)
  const totalMs = queue.reduce((sum, { durationMs = 0 }) => sum + durationMs, 0)
  // Each button carries the page it leads to. At either end it is disabled, and refusalOfPress
  // turns such a press away.
  const turns = buttons(
    { icon: 'prev', id: `music:page:${page - 1}`, disabled: page <= 1 },
    { icon: 'next', id: `music:page:${page + 1}`, disabled: page >= pages },
  )
  const components = pages > 1 ? [turns] : []
  return {
    kind: 'queue',
    total: queue.length,
    totalMs,
    now: playing ?? undefined,
    items,
    page,
    pages,
    components,
  }
}

/**
 * Wraps a play so that it runs only while a song is on; otherwise the asker alone is told.
 */
const needsSong =
  (play: Play): Play =>
  (turn, args, player) =>
    player.playing ? play(turn, args, player) : tell(turn, 'nothing_playing')

/**
 * Holds the volume within 1 to 200, so the step buttons stop at the ends: 195 plus 10 gives 200, 5
 * minus 10 gives 1.
 */
const setVolume = (turn: Turn, player: MusicPlayer, volume: number) =>
  refresh(turn, player, { volume: Math.min(200, Math.max(1, volume)) })

const lyrics: Play = needsSong((turn, _args, { playing }) => {
  const verse = 'باران می\u200cبارد و کوچه بیدار است\nThe lamps are humming in the rain\n'
  const text = `${verse.repeat(8)}…`
  say(turn, { kind: 'lyrics', title: playing?.title, artist: playing?.author, text })
})

const plays: Record<string, Play> = {
  play(turn, query, player) {
    const track = findSongs(turn.service, query)[0]
    if (track) add(turn, player, track, `/play ${query}`)
    else tell(turn, 'not_found', { params: { query } })
  },
  search(turn, query) {
    const items = findSongs(turn.service, query)
      .slice(0, PAGE)
      .map((track, place) => ({ ...track, n: place + 1 }))
    if (items.length === 0) return tell(turn, 'not_found', { params: { query } })
    // The number in the id points into the items stored on this same card, where pressMusic finds
    // the song again.
    const picks = buttons(...items.map(({ n }) => ({ icon: `n${n}`, id: `music:pick:${n}` })))
    const all = buttons({ icon: 'all', id: 'music:pickall', style: 'success' })
    say(turn, { kind: 'search', query, items, components: [picks, all] })
  },
  queue: (turn, _args, player) => say(turn, queueCard(player, 1)),
  nowplaying: needsSong((turn, _args, player) => show(turn, player)),
  pause: needsSong((turn, _args, player) => refresh(turn, player, { paused: true })),
  resume: needsSong((turn, _args, player) => refresh(turn, player, { paused: false })),
  skip: needsSong((turn, _args, player) => next(turn, player)),
  stop: needsSong((turn, _args, player) => {
    // Emptied first, so that next finds nothing to start and announces the end of the queue.
    player.queue = []
    next(turn, player)
  }),
  volume(turn, level, player) {
    const volume = Number(level)
    // The undefined tone overrides the "warn" that tell sets by default, as this is information
    // and not an error.
    if (!level) return tell(turn, 'volume_now', { params: { volume: player.state.volume }, tone: undefined })
    // Written as a negation so that NaN, from a level such as "abc", is turned away too.
    if (!(volume >= 1 && volume <= 200)) return tell(turn, 'bad_volume')
    setVolume(turn, player, volume)
    say(turn, { key: 'volume', params: { volume } })
  },
  lyrics,
  help: (turn) => say(turn, { kind: 'help', commands: MUSIC_COMMANDS }),
}

export function runMusic(turn: Turn, name: string, args: string): { error?: string } {
  // Only own keys count, so a name such as "constructor" is an unknown command. Aliases are not
  // resolved here: "p" is unknown as well.
  const play = Object.hasOwn(plays, name) ? plays[name] : undefined
  if (!play) return { error: 'unknown_command' }
  play(turn, args, playerOf(turn))
  return {}
}

const byButton: Record<string, Play | undefined> = {
  play: plays.resume,
  pause: plays.pause,
  skip: plays.skip,
  stop: plays.stop,
  queue: plays.queue,
  lyrics,
  loop: (turn, _args, player) => refresh(turn, player, { loop: 'track' }),
  loop1: (turn, _args, player) => refresh(turn, player, { loop: 'off' }),
  volup: (turn, _args, player) => setVolume(turn, player, player.state.volume + 10),
  voldown: (turn, _args, player) => setVolume(turn, player, player.state.volume - 10),
}

export function pressMusic(turn: Turn, message: StoredMessage, customId: string): { error?: string } {
  const player = playerOf(turn)
  const [, act = '', place] = customId.split(':')
  const items = message.meta?.bot?.items ?? []
  // "music:pick:2" picks the item numbered 2 and "music:pickall" takes them all; for other acts
  // the list is empty and the press goes on below.
  const picked = act === 'pickall' ? items : items.filter(({ n }) => act === 'pick' && n === Number(place))
  if (picked.length > 0) {
    // The number belongs to the search card and is left off the track. Songs are added in order,
    // so on an idle player the first starts and the rest queue up.
    for (const { n: _, ...track } of picked) add(turn, player, track, '/search')
    return {}
  }
  if (act === 'page') {
    // Built from the queue as it is now, which may have changed since the card was posted.
    change(turn, message, { bot: queueCard(player, Number(place)) })
    return {}
  }
  const play = Object.hasOwn(byButton, act) ? byButton[act] : undefined
  // The buttons of a song that is over.
  if (!play || (message.meta?.bot?.kind === 'nowplaying' && message.id !== player.cardId)) {
    return { error: 'expired' }
  }
  // The empty text stands in for typed arguments, which none of the plays in byButton read.
  play(turn, '', player)
  return {}
}
