import { useVideoPlayer, VideoView } from 'expo-video'
import { StyleSheet } from 'react-native'
import type { VideoPlayerProps } from './videoTypes'

/** Plays at once, with the player's own controls. */
export function VideoPlayer({ uri, mixes }: VideoPlayerProps) {
  const player = useVideoPlayer(uri, (created) => {
    if (mixes) created.audioMixingMode = 'mixWithOthers'
    created.play()
  })
  return (
    <VideoView
      player={player}
      contentFit="contain"
      nativeControls
      // The usual surface takes no part in movements, scales and clips.
      surfaceType="textureView"
      style={StyleSheet.absoluteFill}
    />
  )
}
