import { expect, it } from 'vitest'
import { botCardWidth, botHidesText, hasBotParts, interactionOf } from './botMessageRules'
import { pickedLabel, rowsOf, togglePick } from './embeds/componentRules'
import { cardsOf, colorHex, type EmbedField, fieldRows, ownPicture, safeHref } from './embeds/embedRules'
import { botCardOf, clock, positionNow, progressRunning, sourceText } from './music/musicCardRules'

const meta = (value: unknown) => ({ meta: value as never })

it('hides a text only behind cards that show something', () => {
  const hides = (embeds: unknown) => botHidesText(meta({ embeds, embedsFallback: true }))
  expect([[{ title: 'a' }], [null], [{ title: 5 }], []].map(hides)).toEqual([true, false, false, false])
  expect(['soon', '2026-01-02T03:04:05Z', 0].map((timestamp) => hides([{ timestamp }]))).toEqual([
    false,
    true,
    true,
  ])
  expect(botHidesText(meta({ bot: {} }))).toBe(true)
  expect(
    [null, [], { bot: [] }, { components: [{ components: [] }] }].map((one) => hasBotParts(meta(one))),
  ).toEqual([false, false, false, false])
})

it('takes nothing from a bot that is of another kind', () => {
  expect(
    cardsOf(meta({ embeds: [{ title: 'a', color: 'red', image: 'https://b.example', url: 'x:y' }] })),
  ).toEqual([expect.objectContaining({ title: 'a', color: undefined, image: undefined, url: undefined })])
  expect(interactionOf(meta({ interaction: { name: 'x', user: 4 } }))).toEqual({ name: 'x', userName: '' })
  const card = botCardOf(
    meta({ bot: { track: { title: {}, durationMs: '5' }, components: [{ buttons: [{}] }] } }),
  )
  expect(card).toMatchObject({ track: { title: '', durationMs: undefined }, components: [] })
  const options = [{ label: 'A', value: 'a' }, { label: 'B', value: 'a' }, { value: 'c' }, null]
  const [row] = rowsOf(meta({ components: [{ components: [{ type: 3, options }, { type: 9 }] }] }))
  expect(row?.components).toMatchObject([{ options: [{ label: 'A' }, { label: 'c' }] }])
})

it('knows colours, addresses and pictures from what only looks like them', () => {
  expect([0, 255, 16777215, 16777216, -1, 3.5, '255'].map(colorHex)).toEqual([
    '#000000',
    '#0000ff',
    '#ffffff',
    null,
    null,
    null,
    null,
  ])
  expect(['HTTPS://a', 'https://', '/a', 'https://a b', 'https://a"b'].map((one) => safeHref(one))).toEqual([
    'HTTPS://a',
    undefined,
    undefined,
    undefined,
    undefined,
  ])
  expect(['/uploads/a', 'https://a.example/uploads/a'].map(ownPicture)).toEqual(['/uploads/a', undefined])
})

it('follows a song to its end', () => {
  const song = { title: '', durationMs: 60_000 }
  const at = (more: object) =>
    botCardOf(meta({ bot: { state: { positionMs: 30_000, at: 1000, ...more } } }))?.state
  expect([2000, 0, 99_000].map((now) => positionNow(song, at({}), now))).toEqual([31_000, 30_000, 60_000])
  expect(positionNow(song, at({ paused: true }), 9000)).toBe(30_000)
  expect(positionNow(song, at({ at: null }), 9000)).toBe(30_000)
  expect([2000, 99_000].map((now) => progressRunning(song, at({}), now))).toEqual([true, false])
  expect([59_999, 3_600_000, -5].map(clock)).toEqual(['0:59', '1:00:00', '0:00'])
  const source = (via: string) => sourceText({ title: '', source: 'file', via })
  expect([source('proxy'), source('elsewhere')].map((text) => text?.includes('elsewhere'))).toEqual([
    false,
    true,
  ])
})

it('sets short fields side by side', () => {
  const fields = [1, 1, 1, 0, 1, 1].map((inline): EmbedField => ({
    name: '',
    value: '',
    inline: inline === 1,
  }))
  expect(fieldRows(fields, 2).map((row) => row.length)).toEqual([2, 1, 1, 2])
  expect(
    [
      [100, false],
      [360, true],
      [1000, true],
    ].map(([width, avatar]) => botCardWidth(Number(width), Boolean(avatar))),
  ).toEqual([200, 242, 440])
})

it('picks as many as a menu allows', () => {
  expect([togglePick(['a'], 'b', 1), togglePick(['a', 'b'], 'c', 2), togglePick(['a', 'b'], 'a', 2)]).toEqual(
    [['b'], ['a', 'b'], ['b']],
  )
  const options = [
    { label: 'A', value: 'a' },
    { label: 'B', value: 'b' },
  ]
  expect([pickedLabel(options, ['b', 'a'], ' + '), pickedLabel(options, ['z'], ' + ')]).toEqual([
    'A + B',
    null,
  ])
})
