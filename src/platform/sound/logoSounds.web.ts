import { Asset } from 'expo-asset'
import { LOGO_SOUND_FILES } from './logoSoundFiles'

let logoSound: HTMLAudioElement | null = null

export function logoSoundPrepare(name: string): boolean {
  const load = LOGO_SOUND_FILES[name]
  if (!load || typeof Audio === 'undefined') return false
  logoSound = new Audio(Asset.fromModule(load()).uri)
  logoSound.preload = 'auto'
  return true
}

/** Browsers keep a page silent that nobody has touched yet; then the answer is false. */
export async function logoSoundStart(lateMs: number): Promise<boolean> {
  const sound = logoSound
  if (!sound) return false
  const begun = sound.play().then(
    () => true,
    () => false,
  )
  const tooLate = new Promise<boolean>((answer) => setTimeout(() => answer(false), lateMs))
  const isPlaying = await Promise.race([begun, tooLate])
  if (!isPlaying) sound.pause()
  return isPlaying
}

export function logoSoundStop(): void {
  logoSound?.pause()
  logoSound = null
}
