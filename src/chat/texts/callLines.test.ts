import { beforeEach, describe, expect, it } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { aMessage } from '@/messaging/testRecords'
import { callDurationWords, callLine, pairCallEvents } from './callLines'

const row = (id: number, event: object | string, day = 1) =>
  aMessage({
    id,
    type: 'system',
    content: typeof event === 'string' ? event : JSON.stringify(event),
    createdAt: new Date(2025, 0, day, 12, id).toISOString(),
  })

const started = { event: 'call_started' }
const ended = (duration?: number) => ({ event: 'call_ended', duration })
const missed = (duration?: number) => ({ event: 'call_missed', duration })

beforeEach(() => useLangStore.setState({ lang: 'en' }))

describe('pairing', () => {
  it('joins a start with the next end, over what is said between', () => {
    const { merged, skip } = pairCallEvents([
      row(1, started),
      row(2, 'hi'),
      row(3, '{"event":'),
      row(4, ended(300)),
    ])
    expect([...merged]).toEqual([[1, { duration: 300 }]])
    expect([...skip]).toEqual([4])
  })

  it('leaves a start alone that another one follows', () => {
    const { merged } = pairCallEvents([
      row(1, started),
      row(2, { ...started, callType: 'video' }),
      row(3, missed()),
    ])
    expect([...merged]).toEqual([[2, { duration: null, callType: 'video', missed: true }]])
  })

  it('joins nothing over midnight', () => {
    const { merged, skip } = pairCallEvents([row(1, started, 1), row(2, ended(5), 2), row(3, ended(5), 2)])
    expect(merged.size + skip.size).toBe(0)
  })
})

it.each([
  [59, 'a few seconds'],
  [119, 'a minute'],
  [120, '2 minutes'],
  [3659, 'an hour'],
  [3660, 'an hour and a minute'],
  [7320, '2 hours and 2 minutes'],
  [NaN, 'a few seconds'],
])('words %i seconds', (seconds, words) => expect(callDurationWords(seconds)).toBe(words))

describe('the line of a call', () => {
  const sara = '\u2068Sara\u2069'
  const video = { callType: 'video' as const }

  it.each([
    ['just begun', started, null, 9, `${sara} started a call.`, 'call'],
    ['that lasted', started, { duration: 300 }, 9, `${sara} started a call that lasted 5 minutes.`, 'call'],
    [
      'missed by me',
      started,
      { duration: null, missed: true as const, ...video },
      9,
      `You missed a video call from ${sara}.`,
      'missed',
    ],
    [
      'nobody took',
      started,
      { duration: null, missed: true as const, ...video },
      2,
      `${sara} started a video call.`,
      'video',
    ],
    ['ended alone', ended(), null, 9, 'The call ended after a few seconds.', 'ended'],
    ['missed alone', missed(60), null, 9, `You missed a call from ${sara} that lasted a minute.`, 'missed'],
  ])('%s', (_, event, pair, myId, text, icon) => {
    expect(callLine(row(1, event), pair, myId)).toMatchObject({ text, icon })
  })

  it('is cut at the name', () => {
    expect(callLine(row(1, started), null, 9)).toMatchObject({
      before: '',
      name: 'Sara',
      after: ' started a call.',
    })
  })

  it('is none for other rows', () => {
    expect(callLine(row(1, '{"event":"new"}'), null, 9)).toBeNull()
    expect(callLine({ ...row(1, started), type: 'text' }, null, 9)).toBeNull()
  })
})
