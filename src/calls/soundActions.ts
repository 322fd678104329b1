import { getPrefs } from '@/core/prefs'
import { callSound } from '@/platform/sound/callSound'
import { playCue } from '@/platform/sound/cues'
import type { CallCore } from './callCore'
import type { CallActions } from './callState'
import { readRoute } from './routeRules'
import { engineSteps, type Voice, voiceCueFor, withDeafened, withMicMuted } from './voiceRules'

type SoundAction = 'toggleMute' | 'toggleDeafen' | 'toggleSpeaker' | 'callRoutes' | 'setAudioRoute'

/** The user's switches, and the device that plays the call. */
export function createSoundActions(core: CallCore): Pick<CallActions, SoundAction> {
  const { get, set } = core

  function applyVoice(change: (voice: Voice) => Voice): void {
    const { muted, deafened, mutedBeforeDeafen } = get()
    const before = { muted, deafened, mutedBeforeDeafen }
    const after = change(before)
    if (after === before) return
    set(after)
    for (const step of engineSteps(before, after)) {
      if ('muted' in step) core.engine?.setMuted(step.muted)
      else core.engine?.setDeafened(step.deafened)
    }
    const cue = voiceCueFor(before, after)
    if (cue && getPrefs().voiceStateSounds) playCue(cue)
  }

  return {
    toggleMute: () => applyVoice((voice) => withMicMuted(voice, !voice.muted)),
    toggleDeafen: () => applyVoice((voice) => withDeafened(voice, !voice.deafened)),

    async toggleSpeaker() {
      const { engine } = core
      const wanted = !get().speaker
      set({ speaker: wanted })
      const speaker = (await engine?.setSpeaker(wanted)) ?? wanted
      if (core.engine === engine && get().speaker === wanted) set({ speaker })
    },

    async callRoutes() {
      if (!core.engine) return null
      try {
        const { routes, current } = await callSound.callRoutes()
        return { routes, current: current ?? 'none' }
      } catch {
        return null
      }
    },

    async setAudioRoute(kind) {
      const { engine } = core
      if (!engine) return
      set({ speaker: kind === 'speaker', audioRoute: kind })
      try {
        const { superseded, device, speaker } = await callSound.setRoute(kind)
        const audioRoute = readRoute(device)
        if (core.engine === engine && !superseded && audioRoute)
          set({ speaker: Boolean(speaker), audioRoute })
      } catch {
        // The phone tells of its route by itself.
      }
    },
  }
}
