import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import type { useCallPrefs } from '../src/calls/callPrefs'
import type { useCall } from '../src/calls/callStore'
import type { watchStream } from '../src/calls/video/callVideo'
import type { useVideoFrames } from '../src/calls/video/videoFrames'
import type { useChat } from '../src/messaging/chats/chatStore'
import type { OpenOptions, TestContext } from './harness'
import { Talker } from './talker'

declare global {
  /** What the developer screen for calls hands to scripts in its page. */
  var desk: {
    calls: typeof useCall.getState
    prefs: typeof useCallPrefs.getState
    chats: typeof useChat.getState
    video: typeof useVideoFrames.getState
    watchStream: typeof watchStream
    setCalls: typeof useCall.setState
    setVideo: typeof useVideoFrames.setState
    streamUrl: (stream: MediaStream) => string
    open: (route: '/call' | '/dev/ui-kit') => void
  }
  var pictureOf: (userId: number) => string | undefined
  /** From now on gives the times at which a tone sounds, as epoch ms. */
  var timesOf: (hz: number) => number[]
  /** Hums another tone into the microphone, none at 0. Gives the moment at which it begins, as epoch ms. */
  var humAt: (hz: number) => Promise<number>
  var heardAt: number[] | undefined
  var seenPictures: Set<string> | undefined
  /** How loud a tone sounds now in this page, among all others. */
  var loudness: (hz: number) => number
}

/** So loud a tone comes through at least, and so quiet silence is. */
const HEARD = 0.02
/** Beside it others may speak, who spill a little into every tone. */
const SILENT = 0.002
/** A voice that catches up plays faster, and so higher: each frame of it takes so much of its time. */
const PACES = [1, 0.975, 0.95, 0.925]

/**
 * Tells every 10 ms whether a tone sounds, on the thread that makes the sound: a busy page would take its own
 * pauses for silence.
 */
const TONE_EAR = `registerProcessor('tone-ear', class extends AudioWorkletProcessor {
  samples = new Float32Array(Math.round(sampleRate / 100))
  filled = 0
  constructor({ processorOptions }) {
    super()
    Object.assign(this, processorOptions)
  }
  process([input], _outputs, _parameters) {
    for (const sample of input[0] ?? new Float32Array(128)) {
      this.samples[this.filled++] = sample
      if (this.filled < this.samples.length) continue
      this.filled = 0
      let [sine, cosine] = [0, 0]
      this.samples.forEach((value, index) => {
        const angle = (2 * Math.PI * this.hz * index) / sampleRate
        sine += value * Math.sin(angle)
        cosine += value * Math.cos(angle)
      })
      if ((2 * Math.hypot(sine, cosine)) / this.samples.length > this.least) this.port.postMessage(Date.now())
    }
    return true
  }
})`

interface Voice {
  hz: number
  toneEar: string
  least: number
  paces: number[]
}

/** Gives the page a microphone that hums one tone, and ears at its loudspeaker. */
function humAndListen({ hz, toneEar, least, paces }: Voice): void {
  const VOLUME = 0.3
  const ears: AnalyserNode[] = []
  const hearings: ((ear: AnalyserNode) => void)[] = []
  const connect = AudioNode.prototype.connect as (this: AudioNode, to: AudioNode) => AudioNode
  AudioNode.prototype.connect = function (this: AudioNode, to: AudioNode) {
    if (to instanceof AudioDestinationNode) {
      const ear = new AnalyserNode(this.context, { fftSize: 4096 })
      connect.call(this, ear)
      ears.push(ear)
      for (const hear of hearings) hear(ear)
    }
    return connect.call(this, to)
  } as typeof AudioNode.prototype.connect

  /** A stream's address says nothing of its pictures, so one is taken from the screen. */
  globalThis.pictureOf = (userId) => {
    const picture = desk.video().frames[userId]
    if (!picture?.startsWith('lk:')) return picture
    const video = document.querySelector<HTMLVideoElement>(`[data-testid="picture-${userId}"] video`)
    if (!video?.videoWidth) return undefined
    const canvas = Object.assign(document.createElement('canvas'), { width: 64, height: 48 })
    canvas.getContext('2d')?.drawImage(video, 0, 0, 64, 48)
    return canvas.toDataURL()
  }

  const loudnessAt = (hz: number) => {
    let loudest = 0
    for (const ear of ears) {
      // One that is closed keeps its last sound.
      if (ear.context.state !== 'running') continue
      const samples = new Float32Array(ear.fftSize)
      ear.getFloatTimeDomainData(samples)
      let [sine, cosine] = [0, 0]
      for (const [index, sample] of samples.entries()) {
        const angle = (2 * Math.PI * hz * index) / ear.context.sampleRate
        // Soft edges, or every other tone would count a little too.
        const weight = 1 - Math.cos((2 * Math.PI * index) / samples.length)
        sine += weight * sample * Math.sin(angle)
        cosine += weight * sample * Math.cos(angle)
      }
      loudest = Math.max(loudest, (2 * Math.hypot(sine, cosine)) / samples.length)
    }
    return loudest
  }
  globalThis.loudness = (hz) => Math.max(...paces.map((pace) => loudnessAt(hz / pace)))

  const hear = async (sound: AudioNode, hz: number, onTone: (time: number) => void) => {
    const { context } = sound
    if (context.state === 'closed') return
    await context.audioWorklet.addModule(`data:text/javascript,${encodeURIComponent(toneEar)}`)
    const processorOptions = { hz, least }
    const node = new AudioWorkletNode(context, 'tone-ear', { numberOfOutputs: 0, processorOptions })
    node.port.onmessage = ({ data }: MessageEvent<number>) => onTone(data)
    connect.call(sound, node)
  }

  globalThis.timesOf = (hz) => {
    const times: number[] = []
    const listen = (ear: AnalyserNode) => void hear(ear, hz, (time) => times.push(time))
    // A call that moves brings sounds of its own.
    ears.forEach(listen)
    hearings.push(listen)
    return times
  }

  let voice: { tone: OscillatorNode; volume: GainNode } | undefined
  globalThis.humAt = async (hz) => {
    if (!voice) throw new Error('no microphone is open')
    const { tone, volume } = voice
    if (!hz) {
      volume.gain.value = 0
      return Date.now()
    }
    let begin = (_time: number) => {}
    const begun = new Promise<number>((resolve) => (begin = resolve))
    await hear(volume, hz, begin)
    tone.frequency.value = hz
    volume.gain.value = VOLUME
    return begun
  }

  const { mediaDevices } = navigator
  const openDevices = mediaDevices.getUserMedia.bind(mediaDevices)
  mediaDevices.getUserMedia = async (wanted) => {
    if (wanted?.video) return openDevices(wanted)
    const context = new AudioContext()
    const mouth = context.createMediaStreamDestination()
    const tone = new OscillatorNode(context, { frequency: hz })
    const volume = new GainNode(context, { gain: VOLUME })
    tone.connect(volume).connect(mouth)
    tone.start()
    voice = { tone, volume }
    return mouth.stream
  }
  // Without a screen to share, the camera's pictures do.
  mediaDevices.getDisplayMedia = () => openDevices({ video: true })
}

/** Somebody at a phone, with a voice of one tone. */
export class Caller {
  private constructor(
    readonly talker: Talker,
    readonly name: string,
    readonly hz: number,
  ) {}

  get page(): Page {
    return this.talker.page
  }

  /** Who only calls: the developer screen lets scripts do it. */
  static async signIn(context: TestContext, name: string, hz: number): Promise<Caller> {
    const caller = await Caller.withPhone(context, name, hz, {}, '/dev/calls')
    await caller.page.waitForFunction(
      () => globalThis.desk?.calls().transport && desk.chats().conversations.length > 0,
    )
    return caller
  }

  /** With the whole app, from its first screen on. */
  static async withPhone(
    context: TestContext,
    name: string,
    hz: number,
    options: OpenOptions = {},
    path = '/',
  ): Promise<Caller> {
    const talker = await Talker.signIn(context, name, options)
    const { page } = talker
    // The bundler of these tests names inner functions by a helper that no page has.
    await page.addInitScript('globalThis.__name = (value) => value')
    await page.addInitScript(humAndListen, { hz, toneEar: TONE_EAR, least: HEARD, paces: PACES })
    await page.goto(context.baseUrl + path)
    return new Caller(talker, name, hz)
  }

  /** The user's chat with this name. */
  chat(name: string) {
    return this.page.evaluate((name) => {
      const row = desk.chats().conversations.find((row) => row.name === name)
      if (!row) throw new Error(`no chat "${name}"`)
      return { id: row.id, type: row.type, name: row.name }
    }, name)
  }

  async joinRoom(room: { id: number; name: string; serverId: number }): Promise<void> {
    await this.page.evaluate((room) => desk.calls().joinChannel(room), room)
  }

  async hears(speaker: Caller): Promise<void> {
    const wanted = { hz: speaker.hz, least: HEARD }
    await this.page.waitForFunction(({ hz, least }) => loudness(hz) > least, wanted, { polling: 20 })
  }

  /** Waits until this voice has been silent for so long; what was on its way may still be heard at first. */
  async hearsNothingOf(speaker: Caller, forMs = 1000): Promise<void> {
    const heard = await this.page.evaluate(
      async ({ hz, most, forMs }) => {
        const end = Date.now() + forMs + 5000
        let lastHeard = Date.now()
        let level = 0
        while (Date.now() < end && Date.now() - lastHeard < forMs) {
          level = loudness(hz)
          if (level > most) lastHeard = Date.now()
          await new Promise((resolve) => setTimeout(resolve, 10))
        }
        return Date.now() - lastHeard >= forMs ? 0 : level
      },
      { hz: speaker.hz, most: SILENT, forMs },
    )
    assert.equal(heard, 0, `${this.name} still hears ${speaker.name}: ${heard}`)
  }

  /** From now on measures how long this voice is away at most. */
  async listenFor(speaker: Caller): Promise<void> {
    await this.page.evaluate((hz) => void (globalThis.heardAt = timesOf(hz)), speaker.hz)
    await this.page.waitForFunction(() => heardAt?.length)
  }

  longestSilence(): Promise<number> {
    return this.page.evaluate(() => {
      const times = [...(heardAt ?? []), Date.now()].sort((a, b) => a - b)
      return Math.max(...times.map((time, index) => time - (times[index - 1] ?? time)))
    })
  }

  userId(): Promise<number> {
    return this.page.evaluate(() => desk.chats().user?.id ?? 0)
  }

  /** Waits for some pictures of this person, each another than the one before. */
  async sees(other: Caller, pictures = 5): Promise<void> {
    const wanted = { id: await other.userId(), pictures }
    await this.page.waitForFunction(({ id, pictures }) => {
      const seen = (globalThis.seenPictures ??= new Set())
      const picture = pictureOf(id)
      if (picture) seen.add(picture)
      return seen.size >= pictures
    }, wanted)
    await this.page.evaluate(() => globalThis.seenPictures?.clear())
  }

  async seesNothingOf(other: Caller): Promise<void> {
    const id = await other.userId()
    await this.page.waitForFunction((id) => !desk.video().frames[id], id)
    // A picture that was on its way must not bring it back.
    await this.page.waitForTimeout(1500)
    assert.equal(await this.page.evaluate((id) => desk.video().frames[id], id), undefined)
  }

  /** How many frames the app sends in half a second that begins with this touch. */
  sentAfter(touch: 'toggleMute' | 'toggleDeafen'): Promise<number> {
    return this.page.evaluate(async (touch) => {
      desk.calls()[touch]()
      const before = desk.calls().engineStats()?.sent ?? 0
      await new Promise((resolve) => setTimeout(resolve, 500))
      return (desk.calls().engineStats()?.sent ?? 0) - before
    }, touch)
  }
}
