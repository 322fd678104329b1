import type { LockScreenInfo, TavikMediaModule } from '@/platform/types'
import { eventHub } from '../eventHub'

const SEEK_SEC = 10

const COMMANDS = [
  ['play', 'play'],
  ['pause', 'pause'],
  ['nexttrack', 'next'],
  ['previoustrack', 'previous'],
  ['stop', 'stop'],
] as const satisfies [MediaSessionAction, string][]

const { tell, on } = eventHub<{ onCommand: { command?: unknown } }>()
let audio: HTMLAudioElement | null = null

function handle(action: MediaSessionAction, handler: MediaSessionActionHandler | null): void {
  try {
    navigator.mediaSession.setActionHandler(action, handler)
  } catch {
    // Browsers refuse the actions that they do not know.
  }
}

function seekBy(seconds: number): void {
  if (audio) audio.currentTime = Math.max(0, audio.currentTime + seconds)
}

function show({ title, artist, album, artworkUrl, hasNext }: LockScreenInfo): void {
  navigator.mediaSession.metadata = new MediaMetadata({
    title,
    artist: artist ?? '',
    album: album ?? '',
    artwork: artworkUrl ? [{ src: artworkUrl }] : [],
  })
  for (const [action, command] of COMMANDS) {
    const isOffered = action !== 'nexttrack' || hasNext
    handle(action, isOffered ? () => tell('onCommand', { command }) : null)
  }
}

/** The browser's own controls: on the lock screen, in the tab bar, on the keys of a keyboard. */
export const TavikMedia: TavikMediaModule | null =
  typeof navigator === 'undefined' || !('mediaSession' in navigator)
    ? null
    : {
        activate(source, info) {
          audio = source as HTMLAudioElement
          show(info)
          handle('seekbackward', () => seekBy(-SEEK_SEC))
          handle('seekforward', () => seekBy(SEEK_SEC))
          handle('seekto', ({ seekTime }) => {
            if (audio && seekTime !== undefined) audio.currentTime = seekTime
          })
        },
        update: show,
        deactivate() {
          audio = null
          navigator.mediaSession.metadata = null
          for (const [action] of COMMANDS) handle(action, null)
          for (const action of ['seekbackward', 'seekforward', 'seekto'] as const) handle(action, null)
        },
        addListener: on,
      }
