import type { CallScope } from './protocol'
import { recordOrNull } from './unknownValues'

/** The settings of this device, whoever is signed in. */
export interface Prefs {
  messageSound: boolean
  messageVibrate: boolean
  callSounds: boolean
  ringVibrate: boolean
  logoSound: boolean
  /** Cues on mute, unmute, deafen and undeafen. */
  voiceStateSounds: boolean
  /** The microphone opens from this loudness on. */
  vadThresholdDb: number
  noiseSuppression: boolean
  echoCancellation: boolean
  autoGainControl: boolean
  /** Calls between two people start on the loudspeaker. */
  speakerDefault: boolean
  cameraFacing: 'front' | 'back'
  density: 'cozy' | 'compact'
  /** Text size of chat messages in percent. */
  chatScale: number
  /** Speed at which voice notes play. */
  voiceRate: number
}

/** All but the switches. */
type Choices = { [Name in keyof Prefs as Prefs[Name] extends boolean ? never : Name]: Prefs[Name] }

export const DEFAULT_PREFS: Readonly<Prefs> = {
  messageSound: true,
  messageVibrate: true,
  callSounds: true,
  ringVibrate: true,
  logoSound: true,
  voiceStateSounds: true,
  vadThresholdDb: -45,
  noiseSuppression: true,
  echoCancellation: true,
  autoGainControl: true,
  speakerDefault: true,
  cameraFacing: 'front',
  density: 'cozy',
  chatScale: 100,
  voiceRate: 1,
}

export const VAD_MIN_DB = -70
export const VAD_MAX_DB = -20
/** Those that the settings offer. */
export const CHAT_SCALES = [90, 100, 115, 130]

const CHAT_SCALE_MIN = 80
const CHAT_SCALE_MAX = 130

function wholeWithin(value: unknown, least: number, most: number, otherwise: number): number {
  const number = value === null || value === '' ? NaN : Number(value)
  return Number.isFinite(number) ? Math.min(most, Math.max(least, Math.round(number))) : otherwise
}

export const clampVadDb = (value: unknown): number =>
  wholeWithin(value, VAD_MIN_DB, VAD_MAX_DB, DEFAULT_PREFS.vadThresholdDb)

function oneOf<T>(value: unknown, choices: readonly T[], otherwise: T): T {
  return choices.find((choice) => choice === value) ?? otherwise
}

/** Turns anything into valid preferences. */
export function migratePrefs(raw: unknown): Prefs {
  const stored: Partial<Record<keyof Prefs, unknown>> = recordOrNull(raw) ?? {}
  const flags = Object.entries(DEFAULT_PREFS)
    .filter(([, value]) => typeof value === 'boolean')
    .map(([name, value]) => [name, oneOf(stored[name as keyof Prefs], [true, false], value)])
  const choices: Choices = {
    vadThresholdDb: clampVadDb(stored.vadThresholdDb),
    cameraFacing: oneOf(stored.cameraFacing, ['front', 'back'], DEFAULT_PREFS.cameraFacing),
    density: oneOf(stored.density, ['cozy', 'compact'], DEFAULT_PREFS.density),
    chatScale: wholeWithin(stored.chatScale, CHAT_SCALE_MIN, CHAT_SCALE_MAX, DEFAULT_PREFS.chatScale),
    voiceRate: oneOf(stored.voiceRate, [1, 1.5, 2], DEFAULT_PREFS.voiceRate),
  }
  return { ...DEFAULT_PREFS, ...Object.fromEntries(flags), ...choices }
}

/** Only what differs from the defaults, so that a default may change later. */
export function serializePrefs(prefs: Prefs): string {
  const names = Object.keys(DEFAULT_PREFS) as (keyof Prefs)[]
  return JSON.stringify(
    Object.fromEntries(
      names.filter((name) => prefs[name] !== DEFAULT_PREFS[name]).map((name) => [name, prefs[name]]),
    ),
  )
}

export function startsOnSpeaker(call: { scope: CallScope; isGroup?: boolean }, prefs: Prefs): boolean {
  return call.scope !== 'conv' || Boolean(call.isGroup) || prefs.speakerDefault
}
