import { type AudioPlayer, createAudioPlayer } from 'expo-audio'
import { monotonicNow } from '@/platform/device/monotonic'
import { LOGO_SOUND_FILES } from './logoSoundFiles'
import { setSoundMode } from './soundMode'

const LOOK_EVERY_MS = 25

let player: AudioPlayer | null = null

export function logoSoundPrepare(name: string): boolean {
  const load = LOGO_SOUND_FILES[name]
  if (!load) return false
  void setSoundMode('brief').catch(() => {})
  player = createAudioPlayer(load())
  return true
}

/** A silent phone plays nothing; then the answer is false. */
export async function logoSoundStart(lateMs: number): Promise<boolean> {
  const sound = player
  if (!sound) return false
  const end = monotonicNow() + lateMs
  // Before that it would be heard on a silent phone, and stop other apps' music.
  await setSoundMode('brief')
  if (sound === player && monotonicNow() < end) sound.play()
  // Once it was stopped it cannot be asked any more.
  const isPlaying = () => sound === player && sound.playing
  while (sound === player && !sound.playing && monotonicNow() < end)
    await new Promise((resolve) => setTimeout(resolve, LOOK_EVERY_MS))
  if (isPlaying()) return true
  if (sound === player) logoSoundStop()
  return false
}

export function logoSoundStop(): void {
  // A removed player plays on until its memory is cleared.
  player?.pause()
  player?.remove()
  player = null
}
