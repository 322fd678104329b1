import { callContext } from '@/platform/sound/callSound.web'
import type { LiveKitClient } from './livekitTypes'

export const hasLiveKit = (): boolean => typeof RTCPeerConnection !== 'undefined'

/** Large, so it is loaded with the first call. */
export async function openLiveKit(): Promise<LiveKitClient> {
  const audioContext = callContext()
  return {
    LK: await import('livekit-client'),
    registerGlobals() {},
    // An element plays nobody louder than they are.
    roomOptions: { webAudioMix: audioContext ? { audioContext } : true },
    play: (voice) => void voice.attach(),
    silence: (voice) => void voice.detach(),
    release() {},
  }
}

/** Does beforehand what would hold up the page, and with it the voices of a call that moves here. */
export async function prepareLiveKit(): Promise<void> {
  await import('livekit-client')
  // The browser takes long over the first connection of a page.
  const peer = new RTCPeerConnection()
  for (const kind of ['audio', 'video']) peer.addTransceiver(kind)
  await peer.createOffer().finally(() => peer.close())
}
