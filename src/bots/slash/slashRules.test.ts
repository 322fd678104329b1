import { expect, it } from 'vitest'
import { readChannelApps, readServerBots } from '../botRecords'
import { planSend } from './sendPlanRules'
import {
  type CommandMatch,
  commandRows,
  type Offers,
  readSlash,
  slashItems,
  wantsSuggestions,
} from './slashRules'

const cmd = (name: string, more = {}) => ({ name, aliases: [], arg: null, ...more })
const bot = (key: string, installed: boolean, ...commands: object[]) => ({ key, installed, commands })
const music = [
  bot('music', true, cmd('stop'), cmd('zap'), cmd('play', { aliases: ['p'], required: true }), cmd('pause')),
  bot('other', true, cmd('other')),
]
const text = { name: 'text', type: 'string' }
const apps = [
  { id: 1, name: 'B', commands: [{ name: 'note', options: [text] }, { name: 'ping' }] },
  { id: 2, name: 'A', commands: [{ name: 'book', options: [text, { name: 'day', type: 'integer' }] }] },
]
interface Given {
  music?: object[]
  apps?: object[]
}

const offers = (more: Given = {}): Offers => ({
  music: readServerBots({ bots: more.music ?? music }),
  apps: readChannelApps({ apps: more.apps ?? apps }),
  picked: null,
})

const rows = (typed: string, given = offers()) =>
  slashItems(typed, given, commandRows(given.music, given.apps), [{ name: 'Lofi', value: 'lofi' }]).map(
    (item) => (item.kind === 'choice' ? item.choice.value : `${item.kind} ${item.cmd.name}`),
  )

it('reads what is typed, with its blanks', () => {
  expect(readSlash('/PLAY  lofi ')).toEqual({ name: 'play', phase: 'args', rest: ' lofi ' })
  expect(readSlash('/پخش۲')).toMatchObject({ name: 'پخش۲', phase: 'name' })
  expect(readSlash('/می\u200cروم')).toMatchObject({ name: 'می\u200cروم', phase: 'name' })
  for (const other of [' /play', '/a/b', `/${'a'.repeat(33)}`]) expect(readSlash(other)).toBeNull()
})

it.each([
  ['/', ['cmd play', 'cmd pause', 'cmd stop', 'cmd other', 'cmd zap', 'app book', 'app note', 'app ping']],
  ['/p', ['cmd play', 'cmd pause', 'app ping']],
  ['/play lo', ['lofi']],
  ['/other x', []],
  ['/book x', ['appform book']],
  ['/ping x', []],
  ['/play\nlo', []],
  ['play', []],
])('offers for %j', (typed, expected) => {
  expect(rows(typed)).toEqual(expected)
})

it('offers the bot of the service where no other help is', () => {
  const absent = [{ ...music[0], installed: false }]
  expect(rows('/', offers({ music: absent, apps: [] }))).toEqual([
    'absent play',
    'absent pause',
    'absent stop',
    'absent zap',
  ])
  expect(rows('/', offers({ music: absent }))).toEqual(['app book', 'app note', 'app ping'])
})

it('suggests for words, not for links', () => {
  const play = offers().music[0]!.commands[2]!
  expect(['l', 'lo', 'HTTPS://a.example'].map((rest) => wantsSuggestions(play, rest))).toEqual([
    false,
    true,
    false,
  ])
})

const odd = { id: 4, name: 'D', commands: [{ name: 'می\u200cروم' }, { name: 'Note' }] }
const dice = { id: 3, name: 'C', commands: [{ name: 'roll', options: [{ name: 'sides', type: 'integer' }] }] }

it.each<[string, Given, object]>([
  ['/P  x ', {}, { kind: 'music', args: 'x' }],
  ['/play2', {}, { kind: 'message' }],
  [' /play\nsecond line', {}, { kind: 'music', args: 'second line' }],
  ['/play', {}, { kind: 'musicNeedsArg' }],
  ['/other', {}, { kind: 'music', bot: { key: 'other' } }],
  ['/play x', { music: [] }, { kind: 'message' }],
  ['/nothing', {}, { kind: 'message' }],
  ['/play x', { music: [{ ...music[0], installed: false }] }, { kind: 'absent' }],
  ['/ping', {}, { kind: 'app', run: new Map() }],
  ['/ping now', {}, { kind: 'app', form: new Map(), left: 'now' }],
  ['/note a b', {}, { kind: 'app', run: new Map([['text', 'a b']]) }],
  ['/note', {}, { kind: 'app', form: new Map() }],
  ['/book late', {}, { kind: 'app', form: new Map([['text', 'late']]), left: '' }],
  ['/می\u200cروم خانه', { apps: [odd] }, { kind: 'app', form: new Map(), left: 'خانه' }],
  ['/note a', { apps: [odd] }, { kind: 'app', cmd: { name: 'Note' }, left: 'a' }],
  ['/roll ۶', { apps: [dice] }, { kind: 'app', form: new Map([['sides', '6']]) }],
])('plans the sending of %j', (sent, more, plan) => {
  expect(planSend(sent, offers(more))).toMatchObject(plan)
})

it('means the command whose row was picked, whoever else has one of that name', () => {
  const given = offers({
    music: [music[0]!, bot('second', true, cmd('play', { required: true }))],
    apps: [{ id: 5, name: 'E', commands: [{ name: 'play' }, { name: 'Go to', options: [text] }] }],
  })
  const second = { bot: given.music[1]!, cmd: given.music[1]!.commands[0]! }
  const [play, go] = given.apps[0]!.commands.map((cmd) => ({ app: given.apps[0]!, cmd }))
  const plan = (sent: string, picked: CommandMatch | undefined) =>
    planSend(sent, { ...given, picked: picked ?? null })
  expect(plan('/play x', undefined)).toMatchObject({ kind: 'music', bot: { key: 'music' } })
  expect(plan('/play x', second)).toMatchObject({ kind: 'music', bot: { key: 'second' }, args: 'x' })
  expect(plan('/play ', second)).toMatchObject({ kind: 'musicNeedsArg', bot: { key: 'second' } })
  expect(plan('/play ', play)).toMatchObject({ kind: 'app', run: new Map() })
  expect(plan('/Go to bed', go)).toMatchObject({ kind: 'app', run: new Map([['text', 'bed']]) })
  expect(rows('/play lo', { ...given, picked: play! })).toEqual([])
})
