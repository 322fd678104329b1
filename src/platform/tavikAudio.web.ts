import { playCue } from './cues.web'
import { logoSoundPrepare, logoSoundStart, logoSoundStop } from './logoSounds.web'
import { startRingtone, stopRingtone } from './ringtone.web'
import { soundEvents } from './soundEvents'
import type { TavikAudioModule } from './tavikAudioTypes'
import { CallVoice } from './voice/callVoice.web'

const { tell, addListener } = soundEvents()
const voice = new CallVoice(tell)

export const TavikAudio: TavikAudioModule | null = {
  addListener,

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

  startRinging: startRingtone,
  stopRinging: stopRingtone,

  playCue,
  logoSoundPrepare,
  logoSoundStart,
  logoSoundStop,
}
