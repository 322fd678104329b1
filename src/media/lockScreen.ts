import { useCall } from '@/calls/callStore'
import { absoluteUrl } from '@/core/service/serviceAddress'
import { TavikMedia } from '@/platform/media/tavikMedia'
import type { LockScreenInfo, MediaLabels, SoundPlayer } from '@/platform/types'
import { lockScreenInfo, mediaLabels, sameLockScreenInfo, sameMediaLabels } from './lockScreenRules'
import { useAudioMeta } from './tags/audioMeta'
import type { Track } from './trackRules'

interface Deck {
  player: () => SoundPlayer | null
  queue: () => Track[]
}

/** What the lock screen shows of the track, through the app's own module or the player's own controls. */
export function createLockScreen({ player, queue }: Deck) {
  let shownBy: 'native' | 'player' | null = null
  let lastInfo: LockScreenInfo | null = null
  let lastLabels: MediaLabels | null = null
  /** For the rest of the run. */
  let nativeFailed = false

  function quietly(step: () => void): boolean {
    try {
      step()
      return true
    } catch {
      return false
    }
  }

  function tellLabels(media: NonNullable<typeof TavikMedia>): void {
    const labels = mediaLabels()
    if (!media.setLabels || sameMediaLabels(lastLabels, labels)) return
    if (quietly(() => media.setLabels?.(labels))) lastLabels = labels
  }

  /** false when the module failed, so that the player's own controls take over. */
  function showNative(media: NonNullable<typeof TavikMedia>, source: unknown, info: LockScreenInfo): boolean {
    const isUpdate = shownBy === 'native'
    if (quietly(() => (isUpdate ? media.update(info) : media.activate(source, info)))) {
      shownBy = 'native'
      lastInfo = info
      return true
    }
    nativeFailed = true
    shownBy = null
    if (isUpdate) quietly(() => media.deactivate())
    return false
  }

  return {
    isShown: () => shownBy !== null,

    sync(track: Track): void {
      const sound = player()
      if (!sound || useCall.getState().call) return
      const info = lockScreenInfo(track, useAudioMeta.getState().tags[track.url], queue(), absoluteUrl)
      const media = nativeFailed || shownBy === 'player' ? null : TavikMedia
      if (media) tellLabels(media)
      if (shownBy && sameLockScreenInfo(lastInfo, info)) return
      if (media && showNative(media, sound.source, info)) return
      const isShown = quietly(() =>
        shownBy === 'player' ? sound.updateControls(info) : sound.showControls(info),
      )
      if (!isShown) return
      shownBy = 'player'
      lastInfo = info
    },

    clear(): void {
      const by = shownBy
      shownBy = null
      lastInfo = null
      if (by === 'native') quietly(() => TavikMedia?.deactivate())
      if (by === 'player') quietly(() => player()?.hideControls())
    },
  }
}
