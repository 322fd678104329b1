import type * as WebRtc from '@livekit/react-native-webrtc'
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
  return {
    LK,
    registerGlobals,
    roomOptions: {},
    // The phone plays what has come by itself.
    play() {},
    silence() {},
    // Until then a notice says that the screen is shared, and a camera keeps its memory.
    release: (picture) => (picture as unknown as WebRtc.MediaStreamTrack).release(),
  }
}

/** Does beforehand what would hold up the app, and with it the voices of a call that moves here. */
export async function prepareLiveKit(): Promise<void> {
  await openLiveKit()
}
