import type { TavikAudioModule } from '@/platform/calls/tavikAudioTypes'
import { endOngoingCall, showOngoingCall } from '@/platform/notices/callNotices'
import { noteRinging } from '@/platform/notices/noticeEvents'
import { holdVoicePage, pageVoice } from '@/platform/voice/pageVoice'
import { beginRoutes, callRoutes, endRoutes, setRoute, setSpeaker } from './phoneRoutes'

/** An answered call takes the page over from its ring. */
const LINGER_MS = 5000

let lingering: ReturnType<typeof setTimeout> | undefined

/** The notice takes a moment to show: one that is taken away before must not stay. */
let notice: Promise<void> = Promise.resolve()

function afterNotice(step: () => Promise<void>): Promise<void> {
  notice = notice.then(step).catch(() => {})
  return notice
}

async function stop(): Promise<void> {
  endRoutes()
  await Promise.allSettled([pageVoice.stop(), afterNotice(endOngoingCall)])
}

/** The sound of a call, made in a hidden page, and the phone's part in it. */
export const callSound: TavikAudioModule = {
  ...pageVoice,
  async start(call) {
    try {
      // Behind it Android leaves the microphone open when the app goes to the background.
      void afterNotice(() => showOngoingCall(call))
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
    clearTimeout(lingering)
    if (conversationId) holdVoicePage('ring', true)
    else lingering = setTimeout(() => holdVoicePage('ring', false), LINGER_MS)
  },
}
