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

/** The web view of the voices picks a route of its own when their sound begins. */
const SETTLE_MS = 2000

const UNKNOWN: PhoneRoutes = { there: [], current: null }

let routes = UNKNOWN
let wanted: PhoneRoute | null = null
let turn = 0
/** Rises with every start and end. */
let run = 0
let settling: ReturnType<typeof setTimeout> | undefined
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
  const joined = settling === undefined && newHeadset(before, routes)
  if (joined) void setRoute(joined)
}

function runManager(on: boolean): void {
  if (on) InCallManager.start({ media: 'audio', auto: true })
  else InCallManager.stop()
  takeDisplayBack()
}

/** Keeps the phone's sound for the call until `endRoutes`. */
export function beginRoutes(speaker: boolean): void {
  subscriptions = [
    DeviceEventEmitter.addListener('onAudioDeviceChanged', takeReport),
    DeviceEventEmitter.addListener('onAudioFocusChange', ({ eventText }: { eventText?: string }) =>
      tellSound('onInterruption', { active: isSoundTaken(eventText) }),
    ),
  ]
  run += 1
  const ours = run
  const begin = () => {
    if (ours !== run) return
    runManager(true)
    // Otherwise the manager takes a headset where there is one.
    if (speaker) void setSpeaker(true)
  }
  // Afterwards it would take the call off its route, and the first short sound would interrupt the call.
  void setSoundMode('brief').then(begin, begin)
  settling = setTimeout(() => {
    settling = undefined
    void setRoute(wanted ?? quietRoute(routes))
  }, SETTLE_MS)
}

/** The manager looks for Bluetooth only as it begins. */
export function renewRoutes(): void {
  if (!subscriptions.length) return
  runManager(false)
  runManager(true)
  if (wanted) void setRoute(wanted)
}

export function endRoutes(): void {
  clearTimeout(settling)
  settling = undefined
  for (const subscription of subscriptions.splice(0)) subscription.remove()
  run += 1
  wanted = null
  routes = UNKNOWN
  runManager(false)
}

export async function setRoute(kind: string): Promise<RouteAnswer> {
  const device = DEVICE_OF[kind as PhoneRoute]
  if (!device) return { device: routes.current ?? undefined, speaker: routes.current === 'speaker' }
  wanted = kind as PhoneRoute
  turn += 1
  const mine = turn
  await InCallManager.chooseAudioRoute(device)
  return { device: kind, speaker: kind === 'speaker', superseded: mine !== turn }
}

export const setSpeaker = (on: boolean): Promise<RouteAnswer> => setRoute(on ? 'speaker' : quietRoute(routes))

export const callRoutes = async () => ({
  routes: routes.there.map((kind) => ({ kind })),
  current: routes.current ?? undefined,
})
