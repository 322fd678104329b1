import { callSound } from '@/platform/sound/callSound'

/** Opens microphone and loudspeaker. `capture`: false where another engine holds the microphone. */
export const startSound = (speaker: boolean, capture = true) => callSound.start({ speaker, capture })

export const stopSound = (): Promise<void> => callSound.stop().catch(() => {})

/** Opens or closes the microphone. Who hears the sound's errors hears of a failure. */
export const setSoundCapture = (on: boolean): Promise<void> => callSound.setCapture(on).catch(() => {})

/** null also when a later change has overtaken this one. */
export async function setSoundSpeaker(on: boolean): Promise<boolean | null> {
  try {
    const { superseded, speaker } = await callSound.setSpeaker(on)
    return superseded ? null : speaker
  } catch {
    return null
  }
}
