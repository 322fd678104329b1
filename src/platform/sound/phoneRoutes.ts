import { DeviceEventEmitter, type EmitterSubscription } from 'react-native'
import InCallManager from 'react-native-incall-manager'
import type { RouteAnswer } from '@/platform/sound/callSoundTypes'
import { takeDisplayBack } from '../media/keepAwake'
import {
  DEVICE_OF,
  type DeviceReport,
  hasHeadset,
  isSoundTaken,
  newHeadset,
  type PhoneRoute,
  type PhoneRoutes,
  quietRoute,
  readRoutes,
} from './phoneRouteRules'
import { tellSound } from './soundEvents'
import { setSoundMode } from './soundMode'

/** The manager may tell so late of what is there. */
const SETTLE_MS = 2000
/** So long a web view may take to close its microphone. */
const CLOSE_MS = 1000

const UNKNOWN: PhoneRoutes = { there: [], current: null }

let routes = UNKNOWN
let wanted: PhoneRoute | null = null
/** The loudspeaker, where the call begins on it: until the user chooses it a headset comes first. */
let first: PhoneRoute | null = null
let turn = 0
/** Rises with every start and end. */
let run = 0
/** Whether the manager runs. */
let managed = false
let settling: ReturnType<typeof setTimeout> | undefined
let closing: ReturnType<typeof setTimeout> | undefined
let subscriptions: EmitterSubscription[] = []

function takeReport(report: DeviceReport): void {
  const before = routes
  routes = readRoutes(report)
  const { current } = routes
  tellSound('onRoute', {
    speaker: current === 'speaker',
    device: current ?? undefined,
    headset: hasHeadset(routes),
  })
  // The manager stays with what was chosen last. At first it may tell late of one that was there.
  const joined = (settling === undefined || !wanted) && newHeadset(before, routes)
  if (joined) void setRoute(joined)
}

function choose(route: PhoneRoute): Promise<unknown> {
  const chosen = InCallManager.chooseAudioRoute(DEVICE_OF[route])
  // It does nothing for a route that it believes to be on; this looks at the phone. After a call it would leave the
  // phone in its mode for calls.
  if (managed) InCallManager.setSpeakerphoneOn(route === 'speaker')
  return chosen
}

const wantedRoute = (): PhoneRoute => wanted ?? first ?? quietRoute(routes)

function settle(): void {
  clearTimeout(settling)
  settling = setTimeout(() => {
    settling = undefined
    void setRoute(wantedRoute())
  }, SETTLE_MS)
}

function runManager(on: boolean): void {
  managed = on
  if (on) InCallManager.start({ media: 'audio', auto: true })
  else InCallManager.stop()
  takeDisplayBack()
  const route = on && (wanted ?? first)
  if (route) void choose(route)
}

/** Keeps the phone's sound for the call until `endRoutes`. */
export function beginRoutes(speaker: boolean): void {
  subscriptions = [
    DeviceEventEmitter.addListener('onAudioDeviceChanged', takeReport),
    DeviceEventEmitter.addListener('onAudioFocusChange', ({ eventText }: { eventText?: string }) =>
      tellSound('onInterruption', { active: isSoundTaken(eventText) }),
    ),
  ]
  first = speaker ? 'speaker' : null
  run += 1
  const ours = run
  const begin = () => {
    if (ours === run) runManager(true)
  }
  // Afterwards it would take the call off its route, and the first short sound would interrupt the call.
  void setSoundMode('brief').then(begin, begin)
  settle()
}

/** The manager looks for Bluetooth only as it begins. */
export function renewRoutes(): void {
  if (!managed) return
  runManager(false)
  runManager(true)
}

/**
 * The web view of the voices turns to the loudspeaker as it opens its microphone. As it closes it, it also ends the
 * phone's mode for calls, though LiveKit may carry the call on.
 */
export function microphoneTurned(on: boolean): void {
  clearTimeout(closing)
  if (!managed) return
  if (on) void choose(wantedRoute())
  else
    closing = setTimeout(() => {
      renewRoutes()
      settle()
    }, CLOSE_MS)
}

export function endRoutes(): void {
  clearTimeout(closing)
  clearTimeout(settling)
  settling = undefined
  for (const subscription of subscriptions.splice(0)) subscription.remove()
  run += 1
  wanted = null
  routes = UNKNOWN
  runManager(false)
}

export async function setRoute(kind: string): Promise<RouteAnswer> {
  if (!(kind in DEVICE_OF))
    return { device: routes.current ?? undefined, speaker: routes.current === 'speaker' }
  wanted = kind as PhoneRoute
  turn += 1
  const mine = turn
  await choose(wanted)
  return { device: kind, speaker: kind === 'speaker', superseded: mine !== turn }
}

export const setSpeaker = (on: boolean): Promise<RouteAnswer> => setRoute(on ? 'speaker' : quietRoute(routes))

export const callRoutes = async () => ({
  routes: routes.there.map((kind) => ({ kind })),
  current: routes.current ?? undefined,
})
