import { TavikAudio } from '@/platform/calls/tavikAudio'
import type { TavikAudioEvents } from '@/platform/calls/tavikAudioTypes'
import type { CallNote } from './engineTypes'

export interface SoundStart {
  codec: string | null
  speaker: boolean | null
}

/** Hears an event of the phone's sound; where the build lacks it nothing is heard. */
export function onSound<Event extends keyof TavikAudioEvents>(
  event: Event,
  listener: (payload: TavikAudioEvents[Event]) => void,
): { remove(): void } | null {
  try {
    return TavikAudio?.addListener?.(event, listener) ?? null
  } catch {
    return null
  }
}

/** Opens microphone and loudspeaker. `capture`: false where another engine holds the microphone. */
export async function startSound(note: CallNote, speaker: boolean, capture = true): Promise<SoundStart> {
  if (!TavikAudio?.start) throw new Error('native-audio-missing')
  const answer = await TavikAudio.start({
    speaker,
    notificationTitle: note.title,
    notificationText: note.text,
    hangupLabel: note.hangupLabel,
    ...(note.channelName && { notificationChannel: note.channelName }),
    ...(!capture && { capture }),
  })
  return { codec: answer?.codec ?? null, speaker: flagOrNull(answer?.speaker) }
}

export async function stopSound(): Promise<void> {
  await Promise.resolve(TavikAudio?.stop?.()).catch(() => {})
}

/** Opens or closes the microphone. Who hears the sound's errors hears of a failure. */
export async function setSoundCapture(on: boolean): Promise<void> {
  await Promise.resolve(TavikAudio?.setCapture?.(on)).catch(() => {})
}

/** null also when a later change has overtaken this one. */
export async function setSoundSpeaker(on: boolean): Promise<boolean | null> {
  try {
    const answer = await TavikAudio?.setSpeaker?.(on)
    return answer?.superseded ? null : flagOrNull(answer?.speaker)
  } catch {
    return null
  }
}

const flagOrNull = (value: unknown) => (typeof value === 'boolean' ? value : null)
