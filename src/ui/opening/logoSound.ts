import { getPrefs } from '@/core/prefs'
import { logoSoundPrepare, logoSoundStart, logoSoundStop } from '@/platform/sound/logoSounds'
import { files } from '@/platform/storage/files'
import { nextLogoSound } from './logoSoundRules'

export const LOGO_SOUND_LATE_MS = 250
const ROUND_FILE = 'tavik-logo-sound.json'

interface LogoSoundHandle {
  start(): void
  stop(): void
  /** Drops a sound that was never started; a started one plays to its end. */
  release(): void
}

/** null when the logo is to be silent. */
export function prepareLogoSound(): LogoSoundHandle | null {
  if (!getPrefs().logoSound) return null
  const { name, commit } = nextLogoSound(files.read(ROUND_FILE), Math.random)
  return logoSoundPrepare(name) ? handleOf(commit) : null
}

function handleOf(commit: string): LogoSoundHandle {
  let started = false
  let stopped = false

  const start = async () => {
    if (started || stopped) return
    started = true
    try {
      // The round moves on only when the sound was heard.
      if (await logoSoundStart(LOGO_SOUND_LATE_MS)) files.write(ROUND_FILE, commit)
    } catch {
      // The splash stays silent.
    }
  }

  const stop = () => {
    if (stopped) return
    stopped = true
    logoSoundStop()
  }

  return {
    start: () => void start(),
    stop,
    release: () => {
      if (!started) stop()
    },
  }
}
