import type { SoundPlayer, SoundStatus } from '@/platform/types'

const REPORTED = [
  'timeupdate',
  'playing',
  'pause',
  'waiting',
  'durationchange',
  'canplay',
  'seeked',
  'ended',
  'error',
]

const statusOf = (audio: HTMLAudioElement): SoundStatus => {
  const isRunning = !audio.paused && !audio.ended
  const hasSound = audio.readyState >= HTMLMediaElement.HAVE_FUTURE_DATA
  return {
    playing: isRunning && hasSound,
    buffering: !hasSound && !audio.ended,
    finished: audio.ended,
    failed: audio.error !== null,
    // A recording that was never finished has no end.
    duration: Number.isFinite(audio.duration) ? audio.duration : 0,
    position: audio.currentTime,
  }
}

/** One element for all sounds: a browser that allowed it to play once goes on doing so. */
export function createSoundPlayer(onStatus: (status: SoundStatus) => void): SoundPlayer {
  const audio = new Audio()
  const report = () => onStatus(statusOf(audio))
  for (const event of REPORTED) audio.addEventListener(event, report)
  return {
    source: audio,
    load(url) {
      audio.src = url
    },
    play() {
      audio.play().catch((error: unknown) => {
        // Another sound or a pause came first.
        if (error instanceof DOMException && error.name === 'AbortError') return
        onStatus({ ...statusOf(audio), failed: true })
      })
    },
    pause: () => audio.pause(),
    async seek(seconds) {
      audio.currentTime = seconds
    },
    setRate(rate) {
      // Loading a sound sets the speed back to the default.
      audio.defaultPlaybackRate = rate
      audio.playbackRate = rate
    },
    // Browsers show controls for whatever plays.
    showControls: () => {},
    updateControls: () => {},
    hideControls: () => {},
  }
}

export const musicMode = async (): Promise<void> => {}
export const askForNotices = async (): Promise<void> => {}
