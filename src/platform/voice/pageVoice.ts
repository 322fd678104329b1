import { tellSound } from '../audio/soundEvents'
import type { TavikAudioEvents } from '../tavikAudioTypes'
import { fromBase64, toBase64 } from './base64'
import type { VoiceOrder, VoiceReport } from './voiceOrders'

const READY_MS = 10_000

type Order = (json: string) => void

/** Orders that set something: a page that is loaded anew hears the last of each again. */
const settings = new Map<string, VoiceOrder>()
const waiting = new Map<number, { resolve: () => void; reject: (error: Error) => void }>()
const watchers = new Set<() => void>()
/** Why the page is there: a call rings, or runs. */
const reasons = new Set<'ring' | 'call'>()
let lastId = 0
/** Rises with every start: an end that was begun before it must not take its page away. */
let run = 0
let running = false
let page: Order | null = null
let onReady: (() => void) | null = null

/** For the component that holds the page. */
export const voicePage = {
  isWanted: () => reasons.size > 0,
  watch(watcher: () => void): () => void {
    watchers.add(watcher)
    return () => watchers.delete(watcher)
  },
  /** The page has been loaded, perhaps anew: a lost one takes its sound with it. */
  take(report: VoiceReport, order: Order): void {
    if ('done' in report) {
      const { resolve, reject } = waiting.get(report.done) ?? {}
      waiting.delete(report.done)
      if (report.error === undefined) resolve?.()
      else reject?.(new Error(report.error))
    } else if ('ready' in report) {
      page = order
      for (const { reject } of waiting.values()) reject(new Error('voice page lost'))
      waiting.clear()
      for (const setting of settings.values()) order(JSON.stringify(setting))
      onReady?.()
      if (running) tellSound('onError', { message: 'voice page lost' })
    } else {
      const { event, payload } = report
      const isFrame = event === 'onFrame' && 'data' in payload
      const whole = isFrame ? { ...payload, data: fromBase64(String(payload.data)) } : payload
      tellSound(event as keyof TavikAudioEvents, whole as never)
    }
  },
}

/** The page takes a moment to load, so it is there as soon as a call rings. */
export function holdVoicePage(reason: 'ring' | 'call', hold: boolean): void {
  if (hold) reasons.add(reason)
  else reasons.delete(reason)
  if (!reasons.size) page = null
  for (const watcher of watchers) watcher()
}

function send(order: VoiceOrder): void {
  page?.(JSON.stringify(order))
}

function ask(name: VoiceOrder['name'], ...args: unknown[]): Promise<void> {
  lastId += 1
  const id = lastId
  return new Promise((resolve, reject) => {
    waiting.set(id, { resolve, reject })
    send({ id, name, args })
  })
}

function whenReady(): Promise<void> {
  if (page) return Promise.resolve()
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('voice page missing')), READY_MS)
    onReady = () => {
      clearTimeout(timer)
      onReady = null
      resolve()
    }
  })
}

const keep =
  (name: VoiceOrder['name']) =>
  (...args: unknown[]): void => {
    const order = { name, args }
    settings.set(name === 'setPeerVolume' ? `${name} ${String(args[0])}` : name, order)
    send(order)
  }

const pass =
  (name: VoiceOrder['name']) =>
  (...args: unknown[]): void =>
    send({ name, args: args.map((arg) => (arg instanceof Uint8Array ? toBase64(arg) : arg)) })

/** The operations of the browser's voice, carried out in the page. */
export const pageVoice = {
  async start(capture: boolean): Promise<void> {
    run += 1
    holdVoicePage('call', true)
    await whenReady()
    await ask('start', capture)
    running = true
  },
  async stop(): Promise<void> {
    const ended = run
    running = false
    if (page) await ask('stop')
    if (ended === run) holdVoicePage('call', false)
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
