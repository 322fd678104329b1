import { foreground } from '@/platform/device/foreground'
import { tellSound } from '@/platform/sound/soundEvents'
import { tellCamera } from '../camera/cameraEvents'
import { fromBase64, toBase64 } from './base64'
import type { VoiceOrder, VoiceReport } from './voiceOrders'

const READY_MS = 10_000
/** Under a question of the system's, as for the camera, a phone draws nothing new, the page neither. */
const ASKED_MS = 60_000
/** A call takes the page over from its ring or from another call: behind others a phone loads no new one. */
const LINGER_MS = 5000

type Order = (json: string) => void

/** Orders that set something: a page that is loaded anew hears the last of each again. */
const settings = new Map<string, VoiceOrder>()
const waiting = new Map<number, { resolve: () => void; reject: (error: Error) => void }>()
const watchers = new Set<() => void>()
/** Why the page is there: a call rings, or runs, with the camera or without. */
type Reason = 'ring' | 'call' | 'camera'
const reasons = new Set<Reason>()
const lingering = new Map<Reason, ReturnType<typeof setTimeout>>()
let lastId = 0
/** Rises with every start and end: what was begun before the last one counts no more. */
let run = 0
let running = false
let page: Order | null = null
const whenReady = new Set<() => void>()

/** For the component that holds the page. */
export const voicePage = {
  isWanted: () => reasons.size > 0,
  watch(watcher: () => void): () => void {
    watchers.add(watcher)
    return () => watchers.delete(watcher)
  },
  /** Takes the sound of a call with it. */
  lose(): void {
    page = null
    for (const { reject } of waiting.values()) reject(new Error('voice page lost'))
    waiting.clear()
    if (running) tellSound('onError', { message: 'voice page lost' })
  },
  /** It goes with the app's window, as when the user swipes the app away, and a call can't go on without it. */
  close(): void {
    tellSound('onHangupRequested', {})
    voicePage.lose()
  },
  /** One that is ready has been loaded, perhaps in place of another. */
  take(report: VoiceReport, order: Order): void {
    if ('done' in report) {
      const { resolve, reject } = waiting.get(report.done) ?? {}
      waiting.delete(report.done)
      if (report.error === undefined) resolve?.()
      else reject?.(new Error(report.error))
    } else if ('ready' in report) {
      voicePage.lose()
      page = order
      for (const setting of settings.values()) order(JSON.stringify(setting))
      for (const go of whenReady) go()
    } else {
      const { event, payload, camera } = report
      const whole = 'data' in payload ? { ...payload, data: fromBase64(String(payload.data)) } : payload
      const tell = camera ? tellCamera : tellSound
      tell(event as never, whole as never)
    }
  },
}

/** The page takes a moment to load, so it is there as soon as a call rings. */
export function holdVoicePage(reason: Reason, hold: boolean): void {
  clearTimeout(lingering.get(reason))
  if (hold) setReason(reason, true)
  else lingering.set(reason, setTimeout(setReason, LINGER_MS, reason, false))
}

function setReason(reason: Reason, holds: boolean): void {
  if (holds) reasons.add(reason)
  else reasons.delete(reason)
  if (!reasons.size) page = null
  for (const watcher of watchers) watcher()
}

export function sendToPage(order: VoiceOrder): void {
  page?.(JSON.stringify(order))
}

export function askPage(order: VoiceOrder): Promise<void> {
  lastId += 1
  const id = lastId
  return new Promise((resolve, reject) => {
    waiting.set(id, { resolve, reject })
    sendToPage({ ...order, id })
  })
}

/** A page that is loaded anew hears this order again, until it is taken back with null. */
export function remindPage(key: string, order: VoiceOrder | null): void {
  if (order) settings.set(key, order)
  else settings.delete(key)
}

export function whenPageReady(): Promise<void> {
  if (page) return Promise.resolve()
  return new Promise((resolve, reject) => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const wait = (isInFront: boolean) => {
      clearTimeout(timer)
      timer = setTimeout(end, isInFront ? READY_MS : ASKED_MS, new Error('voice page missing'))
    }
    const unlisten = foreground.listen(wait)
    const end = (error?: Error) => {
      clearTimeout(timer)
      unlisten()
      whenReady.delete(end)
      if (error) reject(error)
      else resolve()
    }
    whenReady.add(end)
    wait(foreground.isActive())
  })
}

const ask = (name: VoiceOrder['name'], ...args: unknown[]) => askPage({ name, args })

const keep =
  (name: VoiceOrder['name']) =>
  (...args: unknown[]): void => {
    const order = { name, args }
    remindPage(name === 'setPeerVolume' ? `${name} ${String(args[0])}` : name, order)
    sendToPage(order)
  }

const pass =
  (name: VoiceOrder['name']) =>
  (...args: unknown[]): void =>
    sendToPage({ name, args: args.map((arg) => (arg instanceof Uint8Array ? toBase64(arg) : arg)) })

/** Whether a call sounds now. */
export const isVoiceRunning = (): boolean => running

/** The operations of the browser's voice, carried out in the page. */
export const pageVoice = {
  async start(capture: boolean): Promise<void> {
    run += 1
    const ours = run
    holdVoicePage('call', true)
    try {
      await whenPageReady()
      // The page may stay for a ring: the microphone of a call that is over must not open in it.
      if (ours === run) await ask('start', capture)
    } catch (error) {
      // A call that is over may fail: who hears of it would end the next one's sound.
      if (ours === run) throw error
    }
    if (ours === run) running = true
  },
  async stop(): Promise<void> {
    run += 1
    const ended = run
    running = false
    try {
      if (page) await ask('stop')
    } finally {
      if (ended === run) holdVoicePage('call', false)
    }
  },
  setCapture: (on: boolean) => ask('setCapture', on),
  setMuted: keep('setMuted'),
  setDeafened: keep('setDeafened'),
  setVadGate: keep('setVadGate'),
  setVadThreshold: keep('setVadThreshold'),
  setProcessing: keep('setProcessing'),
  setTypingGuard: keep('setTypingGuard'),
  setPeerVolume: keep('setPeerVolume'),
  noteKeystroke: pass('noteKeystroke'),
  pushOpus: pass('pushOpus'),
  pushPcm: pass('pushPcm'),
  pushSoundboard: pass('pushSoundboard'),
  removePeer: pass('removePeer'),
  removeSoundboard: pass('removeSoundboard'),
}
