import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { Picture } from '@/platform/views/Picture'
import { useWornImage } from './useWornImage'

interface ProfileEffectProps {
  userId: number | null | undefined
  style?: StyleProp<ViewStyle>
}

export function ProfileEffect({ userId, style }: ProfileEffectProps) {
  const image = useWornImage(userId, 'effect')
  if (!image) return null
  return (
    <View style={[styles.layer, style]}>
      <View style={styles.picture}>
        <Picture {...image} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', left: 0, top: 0, right: 0, overflow: 'hidden', pointerEvents: 'none' },
  picture: { width: '100%', aspectRatio: 45 / 88 },
})
