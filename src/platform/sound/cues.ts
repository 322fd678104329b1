import { type AudioPlayer, createAudioPlayer } from 'expo-audio'
import { isListening } from '@/platform/media/soundPlayer'
import { setSoundMode } from './soundMode'

// Each has to stand here in full: the bundler reads the paths.
const FILES: Record<string, () => number> = {
  message: () => require('../../../assets/sounds/cue-message.wav'),
  poke: () => require('../../../assets/sounds/cue-poke.wav'),
  mute: () => require('../../../assets/sounds/cue-mute.wav'),
  unmute: () => require('../../../assets/sounds/cue-unmute.wav'),
  deafen: () => require('../../../assets/sounds/cue-deafen.wav'),
  undeafen: () => require('../../../assets/sounds/cue-undeafen.wav'),
}

const players = new Map<string, AudioPlayer>()

async function play(name: string, load: () => number): Promise<void> {
  const player = players.get(name) ?? createAudioPlayer(load())
  players.set(name, player)
  // Music would stop with its mode.
  if (!isListening()) await setSoundMode('brief')
  await player.seekTo(0)
  player.play()
}

/** A short sound of the app's own. */
export function playCue(name: string): void {
  const load = FILES[name]
  if (load) void play(name, load).catch(() => {})
}
