import { create } from 'zustand'
import { type AudioTags, isMp3Name } from '@/media/trackRules'
import { monotonicNow } from '@/platform/device/monotonic'
import { fetchRange } from './fetchRange'
import { readMp3Tags } from './readMp3Tags'

const AT_ONCE = 2
const ASK_AGAIN_MS = 60_000
const SAME_SEC = 0.5

interface AudioMeta {
  /** By address; empty for a file that tells nothing. */
  tags: Record<string, AudioTags>
  /** By address: the seconds that the player measured. */
  durations: Record<string, number>
  /** The tags come later, if ever. May be called as often as one likes. */
  request(url: string, fileName: string | null | undefined, fileSize?: number | null): void
  setDuration(url: string, seconds: number): void
}

/** What sound files tell about themselves; kept for as long as the app runs. */
export const useAudioMeta = create<AudioMeta>()((set, get) => {
  const askedAt = new Map<string, number>()
  const waiting: { url: string; fileSize?: number | null }[] = []
  let running = 0

  async function read({ url, fileSize }: (typeof waiting)[number]): Promise<void> {
    const tags = await readMp3Tags(url, fileSize, fetchRange).catch(() => null)
    if (tags) set(({ tags: known }) => ({ tags: { ...known, [url]: tags } }))
  }

  function startWaiting(): void {
    while (running < AT_ONCE) {
      const next = waiting.shift()
      if (!next) return
      running += 1
      void read(next).finally(() => {
        running -= 1
        startWaiting()
      })
    }
  }

  return {
    tags: {},
    durations: {},

    request(url, fileName, fileSize) {
      if (!url || !isMp3Name(fileName) || get().tags[url]) return
      const now = monotonicNow()
      if (now - (askedAt.get(url) ?? -Infinity) < ASK_AGAIN_MS) return
      askedAt.set(url, now)
      waiting.push({ url, fileSize })
      startWaiting()
    },

    setDuration(url, seconds) {
      if (!url || !Number.isFinite(seconds) || seconds <= 0) return
      const known = get().durations[url]
      if (known !== undefined && Math.abs(known - seconds) < SAME_SEC) return
      set(({ durations }) => ({ durations: { ...durations, [url]: seconds } }))
    },
  }
})
