import type { TavikAudioModule } from '../tavikAudioTypes'
import { pageVoice, wantVoicePage } from '../voice/pageVoice'
import { endOngoingCall, showOngoingCall } from './callNotices'
import { noteRinging } from './noticeEvents'
import { beginRoutes, callRoutes, endRoutes, setRoute, setSpeaker } from './phoneRoutes'

async function stop(): Promise<void> {
  endRoutes()
  await Promise.allSettled([pageVoice.stop(), endOngoingCall()])
}

/** The sound of a call, made in a hidden page, and the phone's part in it. */
export const callSound: TavikAudioModule = {
  ...pageVoice,
  async start(call) {
    try {
      // First: from the background Android grants no microphone behind a notice that comes later.
      await showOngoingCall(call).catch(() => {})
      beginRoutes(call.speaker)
      await pageVoice.start(call.capture ?? true)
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
  noteRing(conversationId) {
    noteRinging(conversationId)
    // It takes a moment to load, and an answered call should sound at once.
    wantVoicePage(conversationId > 0)
  },
}
