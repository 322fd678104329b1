import { expect, it } from 'vitest'
import { readChannelApps, readServerBots } from '../botRecords'
import { planSend } from './sendPlanRules'
import { type Offers, parseSlash, readSlash, slashItems, wantsSuggestions } from './slashRules'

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
  chosen?: number
  known?: boolean
}

const offers = (more: Given = {}): Offers => ({
  music: readServerBots({ bots: more.music ?? music }),
  apps: readChannelApps({ apps: more.apps ?? apps }),
  chosen: more.chosen ?? null,
})

const rows = (typed: string, given = offers()) =>
  slashItems(typed, given, [{ name: 'Lofi', value: 'lofi' }]).map((item) =>
    item.kind === 'choice' ? item.choice.value : `${item.kind} ${item.cmd.name}`,
  )

it('reads what is typed with its blanks, and what is sent without them', () => {
  expect(parseSlash('/PLAY  lofi ')).toEqual({ name: 'play', args: 'lofi' })
  expect(readSlash('/PLAY  lofi ')).toEqual({ name: 'play', phase: 'args', rest: ' lofi ' })
  expect(readSlash('/پخش۲')).toMatchObject({ name: 'پخش۲', phase: 'name' })
  for (const other of [' /play', '/a/b', '/می\u200cروم', `/${'a'.repeat(33)}`])
    expect(readSlash(other)).toBeNull()
  expect(parseSlash('/play2')).toBeNull()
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

const dice = { id: 3, name: 'C', commands: [{ name: 'roll', options: [{ name: 'sides', type: 'integer' }] }] }

it.each<[string, Given, object]>([
  ['/p x', {}, { kind: 'music', args: 'x' }],
  [' /play\nsecond line', {}, { kind: 'music', args: 'second line' }],
  ['/play', {}, { kind: 'musicNeedsArg' }],
  ['/other', {}, { kind: 'music', bot: { key: 'other' } }],
  ['/play x', { known: false }, { kind: 'message' }],
  ['/nothing', {}, { kind: 'message' }],
  ['/play x', { music: [{ ...music[0], installed: false }] }, { kind: 'absent' }],
  ['/ping', {}, { kind: 'app', run: new Map() }],
  ['/ping now', {}, { kind: 'app', form: new Map(), left: 'now' }],
  ['/note a b', {}, { kind: 'app', run: new Map([['text', 'a b']]) }],
  ['/note', {}, { kind: 'app', form: new Map() }],
  ['/book late', {}, { kind: 'app', form: new Map([['text', 'late']]), left: '' }],
  ['/book late', { chosen: 1 }, { kind: 'message' }],
  ['/roll ۶', { apps: [dice] }, { kind: 'app', form: new Map([['sides', '6']]) }],
])('plans the sending of %j', (sent, { known = true, ...more }, plan) => {
  expect(planSend(sent, { ...offers(more), known })).toMatchObject(plan)
})
