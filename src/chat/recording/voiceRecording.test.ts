import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { useToast } from '@/ui/toast/toast'
import { createVoiceRecording, type RecordedVoice, type VoiceRecording } from './voiceRecording'

beforeEach(() => {
  vi.useFakeTimers()
  useLangStore.setState({ lang: 'en' })
  useToast.getState().hide()
})
afterEach(() => void vi.useRealTimers())

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const said = () => useToast.getState().message

/** A microphone whose permission the test gives when it likes. */
function studio({ asks = false } = {}) {
  const log: string[] = []
  const sent: RecordedVoice[] = []
  let answer = (_allowed: boolean) => {}
  let inCall = false
  let awake = 0
  let made = 0
  let cut = () => {}
  const recording = createVoiceRecording({
    newRecorder(onCut) {
      made += 1
      const name = made
      let startedAt = NaN
      cut = onCut
      return {
        allowed: () => (asks ? new Promise((resolve) => (answer = resolve)) : Promise.resolve(true)),
        prepare: async () => {},
        start() {
          startedAt = Date.now()
          log.push(`start ${name}`)
        },
        length: () => Date.now() - startedAt || 0,
        level: () => -20,
        stop: async () => {
          log.push(`stop ${name}`)
          return { uri: `file:${name}`, mimeType: 'audio/mp4', ending: '.m4a' }
        },
        drop: () => void log.push(`drop ${name}`),
      }
    },
    keepAwake() {
      awake += 1
      return () => (awake -= 1)
    },
    isInCall: () => inCall,
    pausePlayer: () => void log.push('quiet'),
    onVoice: async (voice) => void sent.push(voice),
    onLevel: () => {},
  })
  return {
    recording,
    log,
    sent,
    state: () => recording.store.getState(),
    answer: (allowed: boolean) => answer(allowed),
    isAwake: () => awake > 0,
    leaveApp: () => cut(),
    call() {
      inCall = true
      recording.callBegan()
    },
  }
}

it('sends what was held, with its length and its sound', async () => {
  const { recording, log, sent, state } = studio()
  recording.holdBegan()
  await pass(1500)
  expect(state()).toMatchObject({ mode: 'hold', seconds: 1 })
  recording.holdEnded('send')
  await pass(0)
  expect(log).toEqual(['quiet', 'start 1', 'stop 1', 'drop 1'])
  expect(sent).toMatchObject([
    { uri: 'file:1', mimeType: 'audio/mp4', durationSec: 2, voice: { duration: 1.5 } },
  ])
  expect(sent[0]?.name).toMatch(/^voice-\d+\.m4a$/)
  expect(sent[0]?.voice.waveform).toHaveLength(136)
  expect(state().mode).toBeNull()
})

it.each([
  ['a hold', 999, 'tooShortHold'],
  ['a tap', 500, 'tooShort'],
] as const)('sends nothing for %s that was too short, and says so for a while', async (how, ms, kind) => {
  const { recording, log, sent, state } = studio()
  if (how === 'a tap') recording.tap()
  else recording.holdBegan()
  await pass(ms)
  recording.finish(true)
  await pass(0)
  expect(state().tip?.kind).toBe(kind)
  expect([log.at(-1), sent]).toEqual(['drop 1', []])
  await pass(2600)
  expect(state().tip).toBeNull()
})

it.each([
  ['send', { kind: 'tooShortHold' }],
  ['taken', null],
] as const)(
  'never opens the microphone for a finger that has left while the phone asked (%s)',
  async (end, tip) => {
    const { recording, log, state, answer } = studio({ asks: true })
    recording.holdBegan()
    await pass(0)
    recording.holdEnded(end)
    answer(true)
    await pass(0)
    expect(log).toEqual(['drop 1'])
    expect(state()).toMatchObject({ mode: null, tip })
  },
)

it('takes a second press for a new one, which waits for the end of the first', async () => {
  const { recording, log, sent } = studio()
  recording.tap()
  await pass(2000)
  recording.finish(true)
  recording.holdBegan()
  await pass(3000)
  recording.holdEnded('send')
  await pass(0)
  expect(log.filter((entry) => /^st/.test(entry))).toEqual(['start 1', 'stop 1', 'start 2', 'stop 2'])
  expect(sent.map(({ durationSec }) => durationSec)).toEqual([2, 3])
})

it.each([
  ['the trash', (stage: ReturnType<typeof studio>) => stage.recording.finish(false), null],
  ['a screen that goes', (stage: ReturnType<typeof studio>) => stage.recording.leave(), null],
  [
    'a call',
    (stage: ReturnType<typeof studio>) => stage.call(),
    'Voice recording stopped because a call started',
  ],
])('throws the recording away for %s', async (_, end, words) => {
  const stage = studio()
  stage.recording.tap()
  await pass(5000)
  end(stage)
  await pass(0)
  expect([stage.log.at(-1), stage.sent, stage.state().mode, said()]).toEqual(['drop 1', [], null, words])
  expect(vi.getTimerCount()).toBe(0)
})

it('says why it does not record', async () => {
  const refused = studio({ asks: true })
  refused.recording.tap()
  await pass(0)
  refused.answer(false)
  await pass(0)
  expect([said(), refused.state().mode]).toEqual(['A voice message needs microphone permission', null])
  const calling = studio()
  calling.call()
  calling.recording.tap()
  await pass(0)
  expect([said(), calling.log]).toEqual(["You can't record a voice message during a call", []])
})

it('begins nothing once it was interrupted while it asked for the microphone', async () => {
  const { recording, log, answer, state } = studio({ asks: true })
  recording.tap()
  await pass(0)
  recording.interrupt()
  answer(true)
  await pass(0)
  expect([log, state().mode]).toEqual([['drop 1'], null])
})

it.each([
  ['the app was left', (stage: ReturnType<typeof studio>) => stage.leaveApp()],
  ['the phone rang', (stage: ReturnType<typeof studio>) => stage.recording.interrupt()],
])('keeps what was said until %s, for the user to send', async (_, end) => {
  const stage = studio()
  const { recording, log, sent, state, isAwake } = stage
  recording.holdBegan()
  await pass(4000)
  expect(isAwake()).toBe(true)
  recording.holdEnded('taken')
  end(stage)
  recording.callBegan()
  await pass(60_000)
  expect([isAwake(), log.at(-1)]).toEqual([false, 'stop 1'])
  expect(state()).toMatchObject({ mode: 'locked', isOver: true, seconds: 4 })
  recording.finish(true)
  await pass(0)
  expect(sent).toMatchObject([{ uri: 'file:1', durationSec: 4, voice: { duration: 4 } }])
  expect(log.filter((entry) => entry === 'stop 1')).toHaveLength(1)
})

it.each([
  ['the send button', (recording: VoiceRecording) => recording.noteSend()],
  [
    'the end of a recording',
    async (recording: VoiceRecording) => {
      recording.tap()
      await pass(2000)
      recording.finish(true)
    },
  ],
])('takes no tap that meant %s', async (_, end) => {
  const { recording, state } = studio()
  await end(recording)
  await pass(899)
  recording.tap()
  expect(state().mode).toBeNull()
  await pass(1)
  recording.tap()
  expect(state().mode).toBe('locked')
})
