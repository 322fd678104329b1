import { NativeModules } from 'react-native'
import type { LiveKitClient } from './livekitTypes'

export const hasLiveKit = (): boolean =>
  Boolean(NativeModules.LivekitReactNativeModule && NativeModules.WebRTCModule)

/** Large, so it is loaded with the first call. */
export async function openLiveKit(): Promise<LiveKitClient> {
  const [{ registerGlobals }, LK] = await Promise.all([
    import('@livekit/react-native'),
    import('livekit-client'),
  ])
  // The phone plays what has come by itself.
  return { LK, registerGlobals, roomOptions: {}, play() {}, silence() {} }
}

/** Does beforehand what would hold up the app, and with it the voices of a call that moves here. */
export async function prepareLiveKit(): Promise<void> {
  await openLiveKit()
}
