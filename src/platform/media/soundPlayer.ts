import { type AudioMetadata, type AudioStatus, createAudioPlayer } from 'expo-audio'
import { PermissionsAndroid, Platform } from 'react-native'
import { setSoundMode } from '@/platform/sound/soundMode'
import type { SoundPlayer, SoundStatus, TrackInfo } from '@/platform/types'

const REPORT_MS = 250
/** Earlier systems show notices unasked. */
const ANDROID_13 = 33

const statusOf = (status: AudioStatus): SoundStatus => ({
  // While it waits for more, the package tells what it last did, even after a pause.
  playing: status.playing && !status.isBuffering,
  buffering: status.isBuffering || !status.isLoaded,
  finished: status.didJustFinish,
  failed: !!status.error,
  duration: status.duration || 0,
  position: status.currentTime || 0,
})

const metadataOf = ({ title, artist, album, artworkUrl }: TrackInfo): AudioMetadata => ({
  title,
  ...(artist && { artist }),
  ...(album && { albumTitle: album }),
  ...(artworkUrl && { artworkUrl }),
})

let isPlaying = false

/** Whether the user listens to something, or waits for it to load. */
export const isListening = (): boolean => isPlaying

export function createSoundPlayer(onStatus: (status: SoundStatus) => void): SoundPlayer {
  const player = createAudioPlayer(null, { updateInterval: REPORT_MS })
  // The end of the sound before may still be on its way when the next one is loaded.
  let isHeard = false
  player.addListener('playbackStatusUpdate', (status) => {
    if (status.didJustFinish && !isHeard) return
    isHeard = true
    isPlaying = status.playing || status.isBuffering
    onStatus(statusOf(status))
  })
  return {
    source: player,
    load(url) {
      isHeard = false
      player.replace({ uri: url })
    },
    play() {
      isPlaying = true
      player.play()
    },
    pause: () => player.pause(),
    seek: (seconds) => player.seekTo(seconds),
    setRate: (rate) => player.setPlaybackRate(rate),
    showControls: (info) =>
      player.setActiveForLockScreen(true, metadataOf(info), {
        showSeekBackward: true,
        showSeekForward: true,
      }),
    updateControls: (info) => player.updateLockScreenMetadata(metadataOf(info)),
    hideControls: () => player.setActiveForLockScreen(false),
  }
}

export const musicMode = (): Promise<void> => setSoundMode('music')

/** The controls of a playing track stand in a notice, which Android lets the user refuse. */
export async function askForNotices(): Promise<void> {
  if (Platform.OS !== 'android' || Number(Platform.Version) < ANDROID_13) return
  const { POST_NOTIFICATIONS } = PermissionsAndroid.PERMISSIONS
  if (!(await PermissionsAndroid.check(POST_NOTIFICATIONS)))
    await PermissionsAndroid.request(POST_NOTIFICATIONS)
}
