import { Image } from 'expo-image'
import { StyleSheet } from 'react-native'
import type { PictureProps } from './pictureTypes'

/** A picture that fills its parent and shows without a fade of its own. */
export function Picture({ uri, fit = 'cover', radius, passing = false, onLoad, onError }: PictureProps) {
  return (
    <Image
      source={uri}
      contentFit={fit}
      cachePolicy={passing ? 'none' : 'memory-disk'}
      style={[StyleSheet.absoluteFill, { borderRadius: radius }]}
      onLoad={({ source }) => onLoad?.(source)}
      onError={onError}
      accessible={false}
    />
  )
}
