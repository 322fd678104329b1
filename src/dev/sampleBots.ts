import { readChannelApps, readServerBots } from '@/bots/botRecords'
import type { AppOption, ComponentRow, Embed, MessageMeta, MusicCard, MusicTrack } from '@/core/protocol'
import type { EphemeralNote } from '@/messaging/channels/channelNoteRules'
import type { Message } from '@/messaging/messages/records'
import { say } from './DevParts'
import { sample } from './sampleMessages'

/** A place that the service does not know: nothing is asked of it. */
export const NOWHERE = -1

const BOT = { senderId: 90, senderUsername: 'tavik_music', senderIsBot: true, channelId: 1 }

const songs: MusicTrack[] = [
  {
    title: 'Paper Boats',
    author: 'The Night Ferries',
    durationMs: 214_000,
    url: 'https://music.example/1',
    source: 'youtube',
    requester: { name: 'Emma' },
  },
  {
    title: 'کوچه\u200cی بهار',
    author: 'نسیم رها',
    durationMs: 3_725_000,
    source: 'spotify',
    via: 'youtube',
    requester: { name: 'سارا رضایی' },
  },
  { title: 'A very long title that tells the whole story of the song, and more', author: 'Mira Holt' },
].map((song, at) => ({ ...song, n: at + 1 }))

const [song, persian, long] = songs as [MusicTrack, MusicTrack, MusicTrack]

const buttons = (...icons: string[]) => ({ buttons: icons.map((icon) => ({ id: `music:${icon}`, icon })) })

/** None of them plays: a ticking clock would draw the whole page of samples again and again. */
const musicCards: MusicCard[] = [
  {
    kind: 'nowplaying',
    by: { name: 'سارا رضایی', cmd: '/play paper boats' },
    track: song,
    state: {
      paused: true,
      positionMs: 83_000,
      at: 0,
      loop: 'queue',
      autoplay: true,
      volume: 80,
      queueCount: 12,
    },
    components: [
      {
        buttons: [
          { id: 'a', icon: 'play', style: 'primary' },
          { id: 'b', icon: 'skip' },
          { id: 'c', icon: 'stop', style: 'danger' },
          { id: 'd', icon: 'loop', style: 'success' },
          { id: 'e', icon: 'shuffle', disabled: true },
        ],
      },
      buttons('voldown', 'volup', 'queue', 'lyrics'),
    ],
  },
  { kind: 'nowplaying', track: long },
  { kind: 'played', track: persian },
  { kind: 'queued', track: persian, position: 4, etaMs: 620_000 },
  { kind: 'playlist', title: 'Songs for late trains', count: 250, truncated: true, first: song },
  {
    kind: 'queue',
    total: 14,
    totalMs: 3_900_000,
    now: song,
    items: songs,
    page: 1,
    pages: 3,
    components: [buttons('prev', 'next')],
  },
  { kind: 'queue' },
  {
    kind: 'search',
    query: 'night',
    items: songs,
    components: [
      { buttons: [1, 2, 3].map((n) => ({ id: `music:pick:${n}`, icon: `n${n}` })) },
      { buttons: [{ id: 'music:pickall', icon: 'all', style: 'success' }] },
    ],
  },
  {
    kind: 'lyrics',
    title: 'Paper Boats',
    artist: 'The Night Ferries',
    text: 'باران می\u200cبارد و کوچه بیدار است\nThe lamps are humming in the rain\n'.repeat(8),
  },
  {
    kind: 'help',
    commands: [
      { name: 'play', arg: 'query', dj: false },
      { name: 'volume', arg: 'level', dj: true },
    ],
  },
  { key: 'skipped', params: { title: 'Paper Boats' } },
  { key: 'not_found', params: { query: 'نسیم' }, tone: 'warn' },
  { key: 'play_failed', params: { title: 'Paper Boats', reason: 'too_long' }, tone: 'error' },
]

const embeds = (): Embed[] => [
  {
    author: { name: 'Studio Helper', url: 'https://studio.example' },
    title: say('رزرو استودیو برای شب شعر', 'Studio booking for the poetry night'),
    url: 'https://studio.example/7',
    description: say(
      '**تأیید شد** برای `#7`؛ قوانین در [این صفحه](https://studio.example/rules) است.',
      '**Confirmed** as `#7`; the rules stand on [this page](https://studio.example/rules).',
    ),
    color: 0x3ee6c8,
    fields: [
      { name: say('نفر', 'Seats'), value: '4', inline: true },
      { name: say('ساعت', 'Hours'), value: '2.5', inline: true },
      { name: say('یادداشت', 'Note'), value: say('کلید کنار در است.', 'The key hangs beside the door.') },
    ],
    footer: { text: 'Studio' },
    timestamp: Date.UTC(2026, 3, 12, 5, 30),
  },
  { description: '```js\nconst tea = await kettle.boil()\n```\n*snake_case_name*', color: 0xfaa61a },
]

const controls = (): ComponentRow[] => [
  {
    components: [
      { type: 2, style: 1, label: say('بعدی', 'Next'), custom_id: 'a' },
      { type: 2, style: 2, label: say('بعداً', 'Later'), custom_id: 'b' },
      { type: 2, style: 3, label: say('تأیید', 'Confirm'), emoji: '✅', custom_id: 'c' },
      { type: 2, style: 4, label: say('لغو', 'Cancel'), custom_id: 'd' },
      { type: 2, style: 5, label: say('نقشه', 'Map'), url: 'https://studio.example/map' },
      { type: 2, label: say('بسته', 'Closed'), custom_id: 'e', disabled: true },
    ],
  },
  ...[1, 2].map((most): ComponentRow => ({
    components: [
      {
        type: 3,
        custom_id: `menu-${most}`,
        placeholder: most === 1 ? say('غذا', 'Dish') : say('همراه غذا', 'Extras'),
        max_values: most,
        options: [
          { value: 'tea', emoji: '🍵', label: say('چای', 'Tea'), default: most > 1 },
          { value: 'soup', emoji: '🥣', label: say('آش رشته', 'Noodle soup') },
          { value: 'pizza', label: say('پیتزا', 'Pizza'), description: say('تمام شده', 'Sold out') },
        ],
      },
    ],
  })),
]

export function botMessages(): Message[] {
  const metas: MessageMeta[] = [
    ...musicCards.map((bot) => ({ bot })),
    {
      embeds: embeds(),
      components: controls(),
      interaction: { name: 'book', user: { name: 'Emma' } },
    },
  ]
  return metas.map((meta, at) => sample(300 + at, { ...BOT, senderName: 'Tavik Music', meta }))
}

export const botNotes = (): EphemeralNote[] => {
  const helper = { channelId: NOWHERE, senderName: 'Studio Helper', app: true }
  const notice: MusicCard = { key: 'nothing_playing', tone: 'warn' }
  return [
    { id: 'a', channelId: NOWHERE, senderName: 'Tavik Music', meta: { bot: notice } },
    { id: 'b', ...helper, thinking: true },
    { id: 'c', ...helper, content: say('بله، تا ساعت ۹ باز است.', 'Yes, it is open until nine.') },
  ]
}

export const musicBots = readServerBots({
  bots: [
    {
      key: 'music',
      installed: true,
      commands: [
        { name: 'play', arg: 'query', required: true },
        { name: 'skip' },
        { name: 'stop', dj: true },
        { name: 'volume', arg: 'level' },
      ],
    },
  ],
})

const options = (): AppOption[] => [
  { name: 'title', type: 'string', required: true, description: say('نام برنامه', 'What it is about') },
  { name: 'seats', type: 'integer', required: true },
  { name: 'light', type: 'string', choices: [{ name: '🌙 Night', value: 'night' }] },
  { name: 'recording', type: 'boolean' },
  { name: 'guest', type: 'user' },
  { name: 'room', type: 'channel', required: true },
]

export const studioApps = () =>
  readChannelApps({
    apps: [
      {
        id: 91,
        name: 'Studio Helper',
        commands: [
          { name: 'book', description: say('رزرو استودیو', 'Books the studio'), options: options() },
          { name: 'lunch', description: say('ناهار امروز', 'What there is for lunch') },
        ],
      },
    ],
  })
