import { Pressable, StyleSheet, View, type ViewStyle } from 'react-native'
import Animated, { type AnimatedStyle } from 'react-native-reanimated'
import { t } from '@/i18n/text'
import { colors } from '@/ui/theme'

interface BackdropProps {
  visible: boolean
  style: AnimatedStyle<ViewStyle>
  onPress: () => void
}

/** Darkens as the card rises, and asks to close when pressed. */
export function SheetBackdrop({ visible, style, onPress }: BackdropProps) {
  return (
    <>
      <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, style]} pointerEvents="none" />
      <Pressable
        style={styles.press}
        disabled={!visible}
        onPress={onPress}
        accessibilityRole="button"
        accessibilityLabel={t('common.close')}
      />
    </>
  )
}

/** More of the card's ground below the edge: seen when a spring lifts the card past its place. */
export function CardFooting() {
  return <View style={styles.footing} pointerEvents="none" />
}

export function Grip() {
  return <View style={styles.grip} />
}

/** On a wide window a card stays as wide as a hand can reach over. */
export const CARD_MAX_WIDTH = 560

/** A card that stands on the bottom edge. */
export const cardLook = {
  overflow: 'hidden',
  borderTopLeftRadius: 20,
  borderTopRightRadius: 20,
  borderWidth: 1,
  borderBottomWidth: 0,
  borderColor: colors.border,
  backgroundColor: colors.bgSecondary,
} as const satisfies ViewStyle

const styles = StyleSheet.create({
  backdrop: { backgroundColor: colors.overlay },
  press: { ...StyleSheet.absoluteFill, cursor: 'auto', outlineOffset: -5 },
  footing: {
    position: 'absolute',
    top: '100%',
    left: 0,
    right: 0,
    height: 400,
    backgroundColor: colors.bgSecondary,
  },
  grip: { width: 40, height: 4, borderRadius: 2, alignSelf: 'center', backgroundColor: colors.chMuted },
})
