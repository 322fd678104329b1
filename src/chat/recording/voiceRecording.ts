import { createStore, type StoreApi } from 'zustand'
import type { VoiceInput } from '@/core/protocol'
import { t, type TextKey } from '@/i18n/text'
import { levelFromDb, voicePayload } from '@/messaging/messages/voiceWave'
import { monotonicNow } from '@/platform/device/monotonic'
import type { VoiceRecorder } from '@/platform/types'
import { haptic } from '@/ui/haptics'
import { toast } from '@/ui/toast/toast'
import { meteringLevel, recordEndTip, recordTapAllowed } from './recordingRules'

export interface RecordedVoice {
  uri: string
  name: string
  mimeType: string
  /** At least 1. */
  durationSec: number
  voice: VoiceInput
}

interface RecordingTip {
  at: number
  kind: NonNullable<ReturnType<typeof recordEndTip>>
}

interface RecordingState {
  /** 'hold' for as long as the finger stays, 'locked' without one; null when nothing is recorded. */
  mode: 'hold' | 'locked' | null
  /** The app was left: what had been said by then waits to be sent. */
  isOver: boolean
  seconds: number
  tip: RecordingTip | null
}

/** What a hold ends with; 'slid' while the finger is still down, 'taken' when the system took it away. */
type HoldEnd = 'slid' | 'cancel' | 'send' | 'keep' | 'taken'

interface RecordingEnv {
  /** `onCut`: the system takes the microphone away. */
  newRecorder: (onCut: () => void) => VoiceRecorder
  /** Until the answer is called: a phone that goes to sleep stops recording. */
  keepAwake: () => () => void
  isInCall: () => boolean
  pausePlayer: () => void
  /** Settles once the file is needed no more. */
  onVoice: (recorded: RecordedVoice) => Promise<void>
  /** How far the sound ring reaches out, from 0 to 1. */
  onLevel: (level: number) => void
}

export interface VoiceRecording {
  store: StoreApi<RecordingState>
  noteSend: () => void
  tap: () => void
  holdBegan: () => void
  holdLocked: () => void
  holdEnded: (end: HoldEnd) => void
  finish: (send: boolean) => void
  /** The note ends, and waits: the phone rings, or the user may send none for now. */
  interrupt: () => void
  callBegan: () => void
  /** The composer goes. */
  leave: () => void
}

const CLOCK_MS = 1000
const METER_MS = 100
const TIP_MS = 2600
/** Two hours. */
const MAX_LEVELS = 72_000

/** One press of the microphone; what comes too late for it finds that it is no longer wanted. */
interface Attempt {
  wanted: boolean
  handsFree: boolean
  recorder: VoiceRecorder | null
  levels: number[]
  started: Promise<'ok' | 'failed' | 'early'>
  /** Ends what runs beside the recorder. */
  rest: () => void
  /** What there was when the microphone was taken away. */
  kept: { ms: number; file: ReturnType<VoiceRecorder['stop']> } | null
}

const NOTHING = { mode: null, isOver: false, seconds: 0, tip: null } as const

function lengthOf({ recorder }: Attempt): number {
  try {
    return recorder?.length() ?? 0
  } catch {
    return 0
  }
}

export function createVoiceRecording(env: RecordingEnv): VoiceRecording {
  const store = createStore<RecordingState>(() => NOTHING)
  let current: Attempt | null = null
  let finishing: Promise<unknown> = Promise.resolve()
  let sentAt = -Infinity
  let tipTimer: ReturnType<typeof setTimeout>

  function refuse(key: TextKey): 'failed' {
    toast(t(key))
    return 'failed'
  }

  async function start(attempt: Attempt): Promise<'ok' | 'failed' | 'early'> {
    if (env.isInCall()) return refuse('chat.recInCall')
    try {
      // There is one microphone.
      await finishing
      if (!attempt.wanted) return 'early'
      const recorder = env.newRecorder(() => cut(attempt))
      attempt.recorder = recorder
      if (!(await recorder.allowed())) return refuse('chat.micDenied')
      if (env.isInCall()) return refuse('chat.recInCall')
      if (!attempt.wanted) return 'early'
      env.pausePlayer()
      await recorder.prepare()
      if (!attempt.wanted) return 'early'
      recorder.start()
    } catch {
      return refuse('chat.recFailed')
    }
    const clock = setInterval(
      () => store.setState({ seconds: Math.round(lengthOf(attempt) / 1000) }),
      CLOCK_MS,
    )
    const meter = setInterval(() => measure(attempt), METER_MS)
    const maySleep = env.keepAwake()
    attempt.rest = () => {
      clearInterval(clock)
      clearInterval(meter)
      maySleep()
      env.onLevel(0)
    }
    return 'ok'
  }

  function measure({ recorder, levels }: Attempt): void {
    try {
      const db = recorder?.level() ?? null
      if (db === null) return
      env.onLevel(meteringLevel(db))
      if (levels.length < MAX_LEVELS) levels.push(levelFromDb(db))
    } catch {
      // The next one may be read.
    }
  }

  function begin(handsFree: boolean): void {
    if (current) return
    clearTimeout(tipTimer)
    store.setState({ ...NOTHING, mode: handsFree ? 'locked' : 'hold' })
    const attempt: Attempt = {
      wanted: true,
      handsFree,
      recorder: null,
      levels: [],
      started: Promise.resolve('early'),
      rest: () => {},
      kept: null,
    }
    current = attempt
    attempt.started = start(attempt)
    void attempt.started.then((result) => {
      if (result === 'ok' || current !== attempt) return
      attempt.recorder?.drop()
      current = null
      store.setState({ mode: null })
    })
  }

  function showTip(kind: RecordingTip['kind']): void {
    store.setState({ tip: { at: monotonicNow(), kind } })
    clearTimeout(tipTimer)
    tipTimer = setTimeout(() => store.setState({ tip: null }), TIP_MS)
  }

  function cut(attempt: Attempt): void {
    const { recorder, kept } = attempt
    const ms = lengthOf(attempt)
    if (attempt !== current || !recorder || kept || ms === 0) return
    attempt.rest()
    const file = recorder.stop()
    // Told when it is sent.
    file.catch(() => {})
    attempt.kept = { ms, file }
    lock(attempt)
    store.setState({ isOver: true })
  }

  function lock(attempt: Attempt): void {
    attempt.handsFree = true
    store.setState({ mode: 'locked' })
  }

  /** Ends the attempt in front; undefined when there is none. */
  function withdraw(): Attempt | undefined {
    const attempt = current
    if (!attempt) return
    current = null
    attempt.wanted = false
    attempt.rest()
    store.setState({ mode: null })
    return attempt
  }

  async function end(attempt: Attempt, send: boolean, ms: number): Promise<void> {
    const result = await attempt.started
    const { recorder, handsFree, levels, kept } = attempt
    const tip = recordEndTip({ send, ms, handsFree })
    if (tip && result !== 'failed' && !current) showTip(tip)
    if (!recorder || !send || tip || result !== 'ok') {
      recorder?.drop()
      return
    }
    try {
      const { uri, mimeType, ending } = await (kept?.file ?? recorder.stop())
      const name = `voice-${Date.now()}${ending}`
      const durationSec = Math.max(1, Math.round(ms / 1000))
      const recorded = { uri, name, mimeType, durationSec, voice: voicePayload(ms, levels) }
      void env.onVoice(recorded).finally(() => recorder.drop())
    } catch {
      recorder.drop()
      toast(t('chat.voiceSendFailed'))
    }
  }

  function finish(send: boolean): void {
    const attempt = withdraw()
    if (!attempt) return
    // The microphone takes the place of the button that sends: a second tap must not record anew.
    if (send && attempt.handsFree) sentAt = monotonicNow()
    finishing = end(attempt, send, attempt.kept?.ms ?? lengthOf(attempt))
  }

  return {
    store,
    noteSend: () => (sentAt = monotonicNow()),
    tap() {
      // From a keyboard the same key ends it.
      if (current) finish(true)
      else if (recordTapAllowed(monotonicNow(), sentAt)) begin(true)
    },
    holdBegan() {
      haptic('impact')
      begin(false)
    },
    holdLocked() {
      haptic('impact')
      if (current) lock(current)
    },
    holdEnded(outcome) {
      if (outcome === 'keep') return
      // Whoever leaves the app loses the finger first, and must not lose what was said.
      if (outcome === 'taken' && current && lengthOf(current) > 0) return lock(current)
      if (outcome === 'slid') haptic('warning')
      finish(outcome === 'send')
    },
    finish,
    interrupt() {
      if (!current) return
      cut(current)
      // Nothing was said yet, and nothing may begin.
      if (!current.kept) finish(false)
    },
    callBegan() {
      if (!current || current.kept) return
      toast(t('chat.recStoppedByCall'))
      finish(false)
    },
    leave() {
      clearTimeout(tipTimer)
      finish(false)
    },
  }
}
