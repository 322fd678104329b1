import { askBluetooth } from '@/platform/otherApps/askPermissions'
import { holdVoicePage, pageVoice } from '@/platform/voice/pageVoice'
import type { CallSound } from './callSoundTypes'
import {
  beginRoutes,
  callRoutes,
  endRoutes,
  microphoneTurned,
  renewRoutes,
  setRoute,
  setSpeaker,
} from './phoneRoutes'

async function stop(): Promise<void> {
  endRoutes()
  await pageVoice.stop().catch(() => {})
}

/** The sound of a call, made in a hidden page, and the phone's part in it. */
export const callSound: CallSound = {
  ...pageVoice,
  async start(call) {
    try {
      beginRoutes(call.speaker)
      await pageVoice.start(call.capture)
      if (call.capture) microphoneTurned(true)
      // Not before: an open question would hold up the page.
      void askBluetooth().then((showsMore) => showsMore && renewRoutes())
    } catch (error) {
      await stop()
      throw error
    }
    return { codec: 'opus', speaker: call.speaker }
  },
  stop,
  async setCapture(on) {
    await pageVoice.setCapture(on)
    microphoneTurned(on)
  },
  setSpeaker,
  setRoute,
  callRoutes,
  setRinging: (on) => holdVoicePage('ring', on),
}
