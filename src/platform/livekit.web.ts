import type { LiveKitClient } from './livekitTypes'

export const hasLiveKit = (): boolean => typeof RTCPeerConnection !== 'undefined'

/** Large, so it is loaded with the first call that needs it. */
export async function openLiveKit(): Promise<LiveKitClient> {
  return {
    LK: await import('livekit-client'),
    registerGlobals() {},
    // An element plays nobody louder than they are.
    roomOptions: { webAudioMix: true },
    play: (voice) => void voice.attach(),
    silence: (voice) => void voice.detach(),
  }
}
