import type { TavikAudioModule } from '@/platform/calls/tavikAudioTypes'
import { CallVoice } from '@/platform/voice/callVoice.web'
import { tellSound } from './soundEvents'

const voice = new CallVoice(tellSound)

/** Another way for voices to come may play them here too: opening a second loudspeaker holds up the page. */
export const callContext = (): AudioContext | null => voice.context

/** The sound of a call, made in the app's own page. */
export const callSound: TavikAudioModule = {
  async start({ capture = true }) {
    await voice.start(capture)
    // Where a browser plays is the system's choice.
    return { codec: 'opus', speaker: true }
  },
  stop: () => voice.stop(),
  setSpeaker: async () => ({ speaker: true }),
  setCapture: (on) => voice.setCapture(on),
  setMuted: (on) => voice.setMuted(on),
  setDeafened: (on) => voice.setDeafened(on),
  pushOpus: (peerId, packet) => voice.pushOpus(peerId, packet),
  pushPcm: (peerId, samples) => voice.pushPcm(peerId, samples),
  removePeer: (userId) => voice.removePeer(userId),
  pushSoundboard: (peerId, packet, fresh) => voice.pushSoundboard(peerId, packet, fresh),
  removeSoundboard: (userId) => voice.removeSoundboard(userId),
  setPeerVolume: (userId, gain) => voice.setPeerVolume(userId, gain),
  setVadGate: (on) => voice.setVadGate(on),
  setVadThreshold: (db) => voice.setVadThreshold(db),
  setProcessing: (...options) => void voice.setProcessing(...options),
  setTypingGuard: (active) => voice.setTypingGuard(active),
  noteKeystroke: () => voice.noteKeystroke(),
}
