import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { useWornItem } from '@/messaging/people/shopItems'
import { gradientFill } from '@/platform/views/gradient'
import { Picture } from '@/platform/views/Picture'
import { colors } from '@/ui/theme'
import { transparentOf } from './avatarRules'
import { useWornImage } from './useWornImage'

interface NameplateProps {
  userId: number | null | undefined
  style?: StyleProp<ViewStyle>
  /** The colour behind the row, into which the plate fades. */
  fade?: string
}

export function Nameplate({ userId, style, fade = colors.bgPrimary }: NameplateProps) {
  const image = useWornImage(userId, 'plate')
  if (!image) return null
  const veil = `linear-gradient(90deg, ${fade} 0%, ${transparentOf(fade)} 45%)`
  return (
    <View style={[styles.layer, style]}>
      <View style={styles.plate}>
        <Picture {...image} />
        <View style={[StyleSheet.absoluteFill, gradientFill(veil)]} />
      </View>
    </View>
  )
}

export const useHasNameplate = (userId: number | null | undefined): boolean =>
  useWornItem(userId, 'plate') !== null

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  plate: { position: 'absolute', right: 0, top: 0, bottom: 0, aspectRatio: 14 / 3, opacity: 0.85 },
})
