import { create } from 'zustand'
import { without } from '@/core/keepSame'
import { callSound } from '@/platform/sound/callSound'
import { files } from '@/platform/storage/files'
import { onOtherWrite } from '@/platform/storage/otherWrites'
import { type CallPrefs, clampVolume, parsePrefs, VOLUME } from './callPrefsRules'

const FILE = 'tavik-call-prefs.json'

interface CallPrefsActions {
  setVolume(userId: number, percent: number): void
  setSoundboardMuted(userId: number, muted: boolean): void
}

/** The running call. */
interface CallPrefsListener {
  volume(userId: number, percent: number): void
  soundboard(userId: number, muted: boolean): void
}

let listener: CallPrefsListener | null = null

export function setCallPrefsListener(next: CallPrefsListener | null): void {
  listener = next
}

export const useCallPrefs = create<CallPrefs & CallPrefsActions>()((set, get) => {
  function keep(patch: Partial<CallPrefs>): void {
    set(patch)
    const { volumes, sbMuted } = get()
    files.write(FILE, JSON.stringify({ volumes, sbMuted }))
  }

  return {
    ...parsePrefs(files.read(FILE)),

    setVolume(userId, percent) {
      const volume = clampVolume(percent)
      const others = without(get().volumes, [userId])
      keep({ volumes: volume === VOLUME.normal ? others : { ...others, [userId]: volume } })
      callSound.setPeerVolume(userId, volume / 100)
      listener?.volume(userId, volume)
    },

    setSoundboardMuted(userId, muted) {
      const { sbMuted } = get()
      if (Boolean(sbMuted[userId]) === muted) return
      keep({ sbMuted: muted ? { ...sbMuted, [userId]: true } : without(sbMuted, [userId]) })
      if (muted) callSound.removeSoundboard(userId)
      listener?.soundboard(userId, muted)
    },
  }
})

onOtherWrite(FILE, () => useCallPrefs.setState(parsePrefs(files.read(FILE))))

export const isSoundboardMuted = (userId: number): boolean => useCallPrefs.getState().sbMuted[userId] === true

/** In percent. */
export const volumeOf = (userId: number): number => useCallPrefs.getState().volumes[userId] ?? VOLUME.normal

export const storedVolumes = (): [userId: number, percent: number][] =>
  Object.entries(useCallPrefs.getState().volumes).map(([userId, percent]) => [Number(userId), percent])
