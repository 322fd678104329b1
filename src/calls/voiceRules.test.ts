import { expect, it } from 'vitest'
import { engineSteps, type Voice, voiceCueFor, voiceHeard, withDeafened, withMicMuted } from './voiceRules'

const voice = (muted: boolean, deafened = false, mutedBeforeDeafen = false): Voice => ({
  muted,
  deafened,
  mutedBeforeDeafen,
})

it.each([false, true])(
  'gives the microphone back as it was before the user stopped listening: %s',
  (muted) => {
    const deaf = withDeafened(voice(muted), true)
    expect(deaf).toEqual(voice(true, true, muted))
    expect(withDeafened(deaf, false)).toEqual(voice(muted))
  },
)

it('hears again when the microphone is opened, and stays muted when it was muted while deaf', () => {
  const deaf = withDeafened(voice(false), true)
  expect(withMicMuted(deaf, false)).toEqual(voice(false))
  expect(withDeafened(withMicMuted(deaf, true), false)).toEqual(voice(true))
})

it('closes the microphone first and opens it last', () => {
  const [open, deaf] = [voice(false), withDeafened(voice(false), true)]
  expect(engineSteps(open, deaf)).toEqual([{ muted: true }, { deafened: true }])
  expect(engineSteps(deaf, open)).toEqual([{ deafened: false }, { muted: false }])
  expect([voiceCueFor(open, deaf), voiceCueFor(deaf, open), voiceCueFor(open, open)]).toEqual([
    'deafen',
    'undeafen',
    null,
  ])
})

it.each([
  ['the user speaks', { selfSpeaking: true }, {}, true],
  ['a muted user', { selfSpeaking: true, muted: true }, {}, false],
  ['somebody else', { levels: { 2: 0.3 } }, {}, true],
  ['somebody who is silenced here', { levels: { 2: 0.3 } }, { 2: 0 }, false],
  ['a deafened user', { levels: { 2: 0.3 }, deafened: true }, {}, false],
  ['a call that rings', { levels: { 2: 0.3 }, phase: 'outgoing' }, {}, false],
])('tells whether the call is heard: %s', (_name, state, volumes, heard) => {
  const call = { phase: 'active', selfSpeaking: false, muted: false, deafened: false, levels: {}, ...state }
  expect(voiceHeard(call, 0.02, volumes)).toBe(heard)
})
