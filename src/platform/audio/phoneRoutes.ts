import { DeviceEventEmitter, type EmitterSubscription, PermissionsAndroid } from 'react-native'
import InCallManager from 'react-native-incall-manager'
import type { RouteAnswer } from '../tavikAudioTypes'
import {
  DEVICE_OF,
  type DeviceReport,
  hasHeadset,
  isSoundTaken,
  type PhoneRoute,
  type PhoneRoutes,
  quietRoute,
  readRoutes,
} from './phoneRouteRules'
import { tellSound } from './soundEvents'

/** The web view of the voices picks a route of its own when their sound begins. */
const SETTLE_MS = 2000

let routes: PhoneRoutes = { there: [], current: null }
let wanted: PhoneRoute | null = null
let turn = 0
let settling: ReturnType<typeof setTimeout> | undefined
let subscriptions: EmitterSubscription[] = []

function takeReport(report: DeviceReport): void {
  routes = readRoutes(report)
  const { current } = routes
  tellSound('onRoute', {
    speaker: current === 'speaker',
    device: current ?? undefined,
    headset: hasHeadset(routes),
  })
}

/** Keeps the phone's sound for the call until `endRoutes`. */
export function beginRoutes(speaker: boolean): void {
  // Without it Android hides Bluetooth devices; a call does not wait for the answer.
  void PermissionsAndroid.request('android.permission.BLUETOOTH_CONNECT').catch(() => {})
  subscriptions = [
    DeviceEventEmitter.addListener('onAudioDeviceChanged', takeReport),
    DeviceEventEmitter.addListener('onAudioFocusChange', ({ eventText }: { eventText?: string }) =>
      tellSound('onInterruption', { active: isSoundTaken(eventText) }),
    ),
  ]
  InCallManager.start({ media: 'audio', auto: true })
  void setSpeaker(speaker)
  settling = setTimeout(() => wanted && void setRoute(wanted), SETTLE_MS)
}

export function endRoutes(): void {
  clearTimeout(settling)
  for (const subscription of subscriptions.splice(0)) subscription.remove()
  wanted = null
  InCallManager.stop()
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
