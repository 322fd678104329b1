import { endOngoingCall, showOngoingCall } from '@/platform/notices/callNotices'
import { holdVoicePage, pageVoice } from '@/platform/voice/pageVoice'
import type { CallSound } from './callSoundTypes'
import { beginRoutes, callRoutes, endRoutes, setRoute, setSpeaker } from './phoneRoutes'

/** An answered call takes the page over from its ring. */
const LINGER_MS = 5000

let lingering: ReturnType<typeof setTimeout> | undefined

async function stop(): Promise<void> {
  endRoutes()
  await Promise.allSettled([pageVoice.stop(), endOngoingCall()])
}

/** The sound of a call, made in a hidden page, and the phone's part in it. */
export const callSound: CallSound = {
  ...pageVoice,
  async start(call) {
    try {
      // Behind it Android leaves the microphone open when the app goes to the background.
      void showOngoingCall(call)
      beginRoutes(call.speaker)
      await pageVoice.start(call.capture)
    } catch (error) {
      await stop()
      throw error
    }
    return { codec: 'opus', speaker: call.speaker }
  },
  stop,
  setSpeaker,
  setRoute,
  callRoutes,
  setRinging(on) {
    clearTimeout(lingering)
    if (on) holdVoicePage('ring', true)
    else lingering = setTimeout(() => holdVoicePage('ring', false), LINGER_MS)
  },
}
