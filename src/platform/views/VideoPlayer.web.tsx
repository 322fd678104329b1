import type { VideoPlayerProps } from './videoTypes'

/** Plays at once, with the browser's own controls; browsers always mix what sounds. */
export function VideoPlayer({ uri }: VideoPlayerProps) {
  return (
    <video
      src={uri}
      autoPlay
      controls
      playsInline
      style={{ position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'contain' }}
    />
  )
}
