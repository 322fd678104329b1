import { CallVoice } from '@/platform/voice/callVoice.web'
import type { CallSound } from './callSoundTypes'
import { endRingTurn } from './ringTurn.web'
import { tellSound } from './soundEvents'

const voice = new CallVoice(tellSound)

/** Another way for voices to come may play them here too: opening a second loudspeaker holds up the page. */
export const callContext = (): AudioContext | null => voice.context

/** What others send may be no sound at all: it is passed over. */
function play(sound: () => void): void {
  try {
    sound()
  } catch {
    // The next frame is another one.
  }
}

// Where a browser plays is the system's choice.
const route = async () => ({ speaker: true })

/** The sound of a call, made in the app's own page. */
export const callSound: CallSound = {
  async start({ capture }) {
    await voice.start(capture)
    return { codec: 'opus', speaker: true }
  },
  stop: () => voice.stop(),
  setSpeaker: route,
  setRoute: route,
  callRoutes: async () => ({ routes: [] }),
  setCapture: (on) => voice.setCapture(on),
  setMuted: (on) => voice.setMuted(on),
  setDeafened: (on) => voice.setDeafened(on),
  pushOpus: (peerId, packet) => play(() => voice.pushOpus(peerId, packet)),
  pushPcm: (peerId, samples) => play(() => voice.pushPcm(peerId, samples)),
  removePeer: (userId) => voice.removePeer(userId),
  pushSoundboard: (peerId, packet, fresh) => play(() => voice.pushSoundboard(peerId, packet, fresh)),
  removeSoundboard: (userId) => voice.removeSoundboard(userId),
  setPeerVolume: (userId, gain) => voice.setPeerVolume(userId, gain),
  setVadGate: (on) => voice.setVadGate(on),
  setVadThreshold: (db) => voice.setVadThreshold(db),
  setProcessing: (...options) => void voice.setProcessing(...options),
  setTypingGuard: (active) => voice.setTypingGuard(active),
  noteKeystroke: () => voice.noteKeystroke(),
  setRinging: (on) => on || endRingTurn(),
}
