import { View } from 'react-native'
import { Picture } from '@/platform/views/Picture'
import { useWornImage } from './useWornImage'

/** The decoration's width relative to the avatar's. */
export const DECO_SCALE = 1.2

export function AvatarDeco({ userId, size }: { userId: number | null | undefined; size: number }) {
  const image = useWornImage(userId, 'deco')
  if (!image) return null
  const width = Math.round(size * DECO_SCALE)
  const offset = (size - width) / 2
  return (
    <View
      style={{ position: 'absolute', left: offset, top: offset, width, height: width, pointerEvents: 'none' }}
    >
      <Picture {...image} fit="contain" />
    </View>
  )
}
